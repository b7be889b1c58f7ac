import { measureDataUrl } from "../vault/vaultObject";
import { drawScaled, encodeCanvas, fitWithin } from "./canvas";

/** The sizes, qualities and formats to try, best first, until the data URL is short enough. */
export interface Redrawing {
  readonly sides: readonly number[];
  readonly qualities: readonly number[];
  readonly formats: readonly string[];
  readonly background?: string | undefined;
  readonly longest: number;
  /** A picture that isn't larger than the first side stays as it is. */
  readonly keepsFitting?: boolean;
}

interface Picture {
  readonly image: CanvasImageSource;
  readonly width: number;
  readonly height: number;
}

/** The redrawn picture, or null where it stays too long. Runs in a worker as well. */
export async function redraw(
  { image, width, height }: Picture,
  { sides, qualities, formats, background, longest }: Redrawing,
): Promise<Blob | null> {
  // Several sides come to the same size where the picture is small.
  for (const side of new Set(sides.map((longestSide) => Math.min(longestSide, Math.max(width, height))))) {
    const size = fitWithin(width, height, side);
    const surfaces = formats.map((format) => ({ format, canvas: drawScaled(image, size, format, background) }));
    for (const quality of qualities) {
      for (const { format, canvas } of surfaces) {
        if (!canvas) throw new Error("This browser could not prepare the selected image.");
        const blob = await encodeCanvas(canvas, format, quality);
        if (blob && measureDataUrl(blob) <= longest) return blob;
      }
    }
  }
  return null;
}
