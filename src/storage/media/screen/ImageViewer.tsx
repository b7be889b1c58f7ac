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
  /** The picture covers the place that it stands in, and is cut at its edges until somebody asks for all of it. */
  fills?: boolean;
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
  fills = false,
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
  const [isWhole, setWhole] = useState(!fills);
  const [frame, cover] = useFrameSize(container, !isWhole);
  const [natural, measurePicture] = useNaturalSize(image);
  const [chosenZoom, setZoom] = useState<number>();
  const zoom = chosenZoom ?? 100;
  const isMeasured = natural !== null && frame.width > 0;
  const fitted = isMeasured && isWhole ? fitPicture(natural, frame, turns) : null;
  const covering = isMeasured && !isWhole && zoom !== 100 ? coverFrame(natural, cover, turns) : null;
  const zoomed = (fitted ?? covering) && scale((fitted ?? covering)!, zoom / 100);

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
    // Once it is whole, the next press leads back.
    if (fills) setWhole(!isWhole || zoom !== 100);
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
    <div
      ref={container}
      className="pv-image-viewer"
      data-fills={fills ? (isWhole ? "whole" : "cut") : undefined}
      style={fills && isWhole ? { minHeight: cover.height } : undefined}
    >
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
              data-sized={zoomed ? "" : undefined}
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
            <div className="pv-image-picture" data-sized={zoomed ? "" : undefined} style={zoomed ?? undefined}>
              {picture}
            </div>
          )}
        </section>
        <Controls
          isOriginal={kind === "original"}
          zoom={zoom}
          isZoomChosen={chosenZoom !== undefined}
          width={fills ? frame.width : (fitted?.width ?? frame.width)}
          // Where the frame grows, they stay under the finger.
          end={fills && isWhole ? cover.height : undefined}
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
  /** Until somebody has chosen it, nobody needs to hear of it. */
  isZoomChosen: boolean;
  /** Of the fitted picture, over which the controls lie. */
  width: number;
  /** So many pixels below the top of the viewer they end. */
  end: number | undefined;
  busy: boolean;
  onZoom: (percent: number) => void;
  onFit: () => void;
  onRotate?: () => void;
}

function Controls({ isOriginal, zoom, isZoomChosen, width, end, busy, onZoom, onFit, onRotate }: ControlsProps) {
  const noun = isOriginal ? "original image" : "recipe image";
  const columns = width < 104 ? 1 : width < 196 ? 2 : 4;
  return (
    <>
      <fieldset
        className="pv-image-controls"
        aria-label={isOriginal ? "Original image controls" : "Recipe image controls"}
        data-narrow={width < 60 ? "" : undefined}
        data-held={end === undefined ? undefined : ""}
        style={{ gridTemplateColumns: `repeat(${columns}, 42px)`, insetBlockStart: end }}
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
        {isZoomChosen && `${zoom}%${zoom === 100 ? " (Fit)" : ""}`}
      </span>
    </>
  );
}

/**
 * The room that the picture is fitted into: as wide as its place, and not so high that the page is lost. Beside it, the
 * place itself, as it was while the picture covered it.
 */
function useFrameSize(container: RefObject<HTMLElement | null>, isCovered: boolean): readonly [Size, Size] {
  const [frame, setFrame] = useState<Size>({ width: 0, height: TALLEST_FRAME });
  const [cover, setCover] = useState<Size>({ width: 0, height: 0 });
  useLayoutEffect(() => {
    const element = container.current;
    if (!element) return;
    const measure = () => {
      const { clientWidth: width, clientHeight } = element;
      setFrame(keepSame({ width, height: Math.min(0.55 * window.innerHeight, TALLEST_FRAME) }));
      if (isCovered) setCover(keepSame({ width, height: clientHeight }));
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    window.addEventListener("resize", measure);
    return () => {
      observer.disconnect();
      window.removeEventListener("resize", measure);
    };
  }, [container, isCovered]);
  return [frame, cover];
}

const keepSame = (next: Size) => (known: Size) =>
  known.width === next.width && known.height === next.height ? known : next;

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

function coverFrame(natural: Size, frame: Size, turns: number): Size {
  const turned = turn(natural, turns);
  return scale(turned, Math.max(frame.width / turned.width, frame.height / turned.height));
}

function turn({ width, height }: Size, turns: number): Size {
  return turns % 2 === 0 ? { width, height } : { width: height, height: width };
}

function scale({ width, height }: Size, factor: number): Size {
  return { width: width * factor, height: height * factor };
}
