import { Maximize, Minus, Plus, RotateCw } from "lucide-react";
import { type RefObject, useCallback, useLayoutEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { IconButton } from "../../../shell/ui";
import type { Picture } from "../vault/vaultObject";
import "./ImageViewer.css";
import { usePictureAddress } from "./StoredPicture";

interface RecipeImageViewerProps {
  src: string;
  alt: string;
  /** Chooses the words of the controls. */
  kind?: "recipe" | "original";
  /** The picture can't be loaded. */
  onBroken?: () => void;
  /** Makes the picture itself a button. */
  onOpenOptions?: () => void;
  optionsOpen?: boolean;
  onRotate?: () => void;
  busy?: boolean;
  /** Clockwise, on screen only. */
  rotationQuarterTurns?: number;
}

interface Size {
  readonly width: number;
  readonly height: number;
}

const LEAST_ZOOM = 30;
const MOST_ZOOM = 200;
const ZOOM_STEP = 10;
const TALLEST_FRAME = 620;

/** One picture, fitted into its place, to be enlarged, moved about and turned. */
export function RecipeImageViewer({ rotationQuarterTurns = 0, ...viewer }: RecipeImageViewerProps) {
  const turns = ((Math.trunc(rotationQuarterTurns) % 4) + 4) % 4;
  return <Viewer key={`${turns} ${viewer.src}`} {...viewer} turns={turns} />;
}

/** The same for an original photo, turned for this look at it only. */
export function OriginalImageViewer({ src, alt }: { src: Picture; alt: string }) {
  const address = usePictureAddress(src);
  return address && <TurningViewer key={address} src={address} alt={alt} />;
}

function TurningViewer({ src, alt }: { src: string; alt: string }) {
  const [turns, setTurns] = useState(0);
  return (
    <RecipeImageViewer
      src={src}
      alt={alt}
      kind="original"
      rotationQuarterTurns={turns}
      onRotate={() => setTurns((turns + 1) % 4)}
    />
  );
}

type ViewerProps = Omit<RecipeImageViewerProps, "rotationQuarterTurns"> & { turns: number };

function Viewer({
  src,
  alt,
  kind,
  onBroken,
  onOpenOptions,
  optionsOpen = false,
  onRotate,
  busy = false,
  turns,
}: ViewerProps) {
  const container = useRef<HTMLDivElement>(null);
  const viewport = useRef<HTMLElement>(null);
  const image = useRef<HTMLImageElement>(null);
  const frame = useFrameSize(container);
  const [natural, measurePicture] = useNaturalSize(image);
  const [zoom, setZoom] = useState(100);
  const fitted = natural && frame.width > 0 ? fitPicture(natural, frame, turns) : null;
  const zoomed = fitted && scale(fitted, zoom / 100);

  function zoomTo(percent: number): void {
    const view = viewport.current;
    if (!view) return;
    // What is in the middle stays there.
    const across = (view.scrollLeft + view.clientWidth / 2) / view.scrollWidth;
    const down = (view.scrollTop + view.clientHeight / 2) / view.scrollHeight;
    flushSync(() => setZoom(percent));
    view.scrollTo(across * view.scrollWidth - view.clientWidth / 2, down * view.scrollHeight - view.clientHeight / 2);
  }

  function fit(): void {
    setZoom(100);
    viewport.current?.scrollTo(0, 0);
  }

  const picture = (
    <img
      ref={image}
      src={src}
      alt={alt}
      draggable={false}
      style={zoomed ? { ...turn(zoomed, turns), rotate: `${turns * 90}deg` } : undefined}
      onLoad={measurePicture}
      onError={onBroken}
    />
  );
  return (
    <div ref={container} className="pv-image-viewer">
      <div className="pv-image-frame" style={{ width: fitted?.width }}>
        <section
          ref={viewport}
          className="pv-image-viewport"
          aria-label={`${alt}. Scroll to move around the enlarged image.`}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: keys scroll only what can take the focus
          tabIndex={0}
          style={{ height: fitted?.height }}
        >
          {onOpenOptions ? (
            <button
              type="button"
              className="pv-image-picture"
              style={zoomed ?? undefined}
              aria-label={`Open image options for ${alt}`}
              aria-haspopup="dialog"
              aria-expanded={optionsOpen}
              title="Click or tap on the image for more options"
              disabled={busy}
              onClick={onOpenOptions}
            >
              {picture}
            </button>
          ) : (
            <div className="pv-image-picture" style={zoomed ?? undefined}>
              {picture}
            </div>
          )}
        </section>
        <Controls
          isOriginal={kind === "original"}
          zoom={zoom}
          width={fitted?.width ?? frame.width}
          busy={busy}
          onZoom={zoomTo}
          onFit={fit}
          onRotate={onRotate}
        />
      </div>
    </div>
  );
}

interface ControlsProps {
  isOriginal: boolean;
  zoom: number;
  /** Of the fitted picture, over which the controls lie. */
  width: number;
  busy: boolean;
  onZoom: (percent: number) => void;
  onFit: () => void;
  onRotate?: () => void;
}

function Controls({ isOriginal, zoom, width, busy, onZoom, onFit, onRotate }: ControlsProps) {
  const noun = isOriginal ? "original image" : "recipe image";
  const columns = width < 104 ? 1 : width < 196 ? 2 : 4;
  return (
    <>
      <fieldset
        className="pv-image-controls"
        aria-label={isOriginal ? "Original image controls" : "Recipe image controls"}
        data-narrow={width < 60 ? "" : undefined}
        style={{ gridTemplateColumns: `repeat(${columns}, 42px)` }}
      >
        <IconButton
          aria-label={`Zoom out ${noun}`}
          title={`Zoom out (minimum ${LEAST_ZOOM}%)`}
          disabled={busy || zoom <= LEAST_ZOOM}
          onClick={() => onZoom(Math.max(LEAST_ZOOM, zoom - ZOOM_STEP))}
        >
          <Minus />
        </IconButton>
        <IconButton
          aria-label={`Zoom in ${noun}`}
          title={`Zoom in (maximum ${MOST_ZOOM}%)`}
          disabled={busy || zoom >= MOST_ZOOM}
          onClick={() => onZoom(Math.min(MOST_ZOOM, zoom + ZOOM_STEP))}
        >
          <Plus />
        </IconButton>
        <IconButton
          aria-label={`Fit whole ${noun}`}
          title={`Fit whole image (${zoom}%)`}
          disabled={busy}
          onClick={onFit}
        >
          <Maximize />
        </IconButton>
        <IconButton
          aria-label={`Rotate ${isOriginal ? "original recipe image" : noun} 90 degrees clockwise`}
          title="Rotate picture 90° clockwise"
          disabled={busy || !onRotate}
          onClick={onRotate}
        >
          {busy ? <span className="pv-button-spinner" aria-hidden="true" /> : <RotateCw />}
        </IconButton>
      </fieldset>
      <span className="pv-visually-hidden" role="status" aria-live="polite" aria-atomic="true">
        {zoom}%{zoom === 100 && " (Fit)"}
      </span>
    </>
  );
}

/** The room that the picture is fitted into: as wide as its place, and not so high that the page is lost. */
function useFrameSize(container: RefObject<HTMLElement | null>): Size {
  const [frame, setFrame] = useState<Size>({ width: 0, height: TALLEST_FRAME });
  useLayoutEffect(() => {
    const element = container.current;
    if (!element) return;
    const measure = () => {
      const next = { width: element.clientWidth, height: Math.min(0.55 * window.innerHeight, TALLEST_FRAME) };
      setFrame((known) => (known.width === next.width && known.height === next.height ? known : next));
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    window.addEventListener("resize", measure);
    return () => {
      observer.disconnect();
      window.removeEventListener("resize", measure);
    };
  }, [container]);
  return frame;
}

/** The picture's own size: at once when it was shown before, else when it has loaded. */
function useNaturalSize(image: RefObject<HTMLImageElement | null>): [Size | null, () => void] {
  const [size, setSize] = useState<Size | null>(null);
  const measure = useCallback(() => {
    const { naturalWidth: width, naturalHeight: height } = image.current ?? { naturalWidth: 0, naturalHeight: 0 };
    if (width > 0 && height > 0) setSize({ width, height });
  }, [image]);
  useLayoutEffect(measure, [measure]);
  return [size, measure];
}

function fitPicture(natural: Size, frame: Size, turns: number): Size {
  const turned = turn(natural, turns);
  return scale(turned, Math.min(frame.width / turned.width, frame.height / turned.height));
}

function turn({ width, height }: Size, turns: number): Size {
  return turns % 2 === 0 ? { width, height } : { width: height, height: width };
}

function scale({ width, height }: Size, factor: number): Size {
  return { width: width * factor, height: height * factor };
}
