import type { BarcodeRegion } from "./stillness";

export interface GreyPicture {
  readonly pixels: Uint8Array;
  readonly width: number;
  readonly height: number;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

/** Below these a region's bars can't be compared. */
export const LEAST_WIDTH = 24;
export const LEAST_HEIGHT = 12;

/** The grey values of a picture. Takes 1 ms for a frame of the preview. */
export function toGrey({ data, width, height }: ImageData): GreyPicture {
  const pixels = new Uint8Array(width * height);
  for (let at = 0; at < pixels.length; at += 1) {
    pixels[at] = (77 * data[4 * at]! + 150 * data[4 * at + 1]! + 29 * data[4 * at + 2]!) >> 8;
  }
  return { pixels, width, height };
}

/**
 * Where a barcode lies whose first and last bar are crossed by a line between these points. A reader tells only the
 * lines that it has read, and other ones in each frame: the bars themselves say how far they reach.
 */
export function findBarcodeRegion(picture: GreyPicture, from: Point, to: Point): BarcodeRegion | undefined {
  const [across, down] = [Math.abs(to.x - from.x), Math.abs(to.y - from.y)];
  const isVertical = down > across;
  const length = Math.max(across, down);
  const start = isVertical ? Math.min(from.y, to.y) : Math.min(from.x, to.x);
  const line = isVertical ? (from.x + to.x) / 2 : (from.y + to.y) / 2;
  const band = barcodeBandExtent(picture, isVertical, start, start + length, line);
  if (!band) return undefined;
  const size = band.end - band.start;
  const pad = Math.max(8, size / 10);
  const along = [start - 0.04 * length, 1.08 * length] as const;
  const beside = [band.start - pad, size + 2 * pad] as const;
  const [[x, width], [y, height]] = isVertical ? [beside, along] : [along, beside];
  return normalizeBarcodeRegion({ x, y, width, height }, picture);
}

/** A place in pixels as one in parts, without what lies outside. Nothing for one that is too small. */
export function normalizeBarcodeRegion(place: BarcodeRegion, { width, height }: Pick<GreyPicture, "width" | "height">) {
  const [left, top] = [Math.max(0, place.x), Math.max(0, place.y)];
  const right = Math.min(width, place.x + place.width);
  const bottom = Math.min(height, place.y + place.height);
  if (!(right - left >= LEAST_WIDTH && bottom - top >= LEAST_HEIGHT)) return undefined;
  return { x: left / width, y: top / height, width: (right - left) / width, height: (bottom - top) / height };
}

const MOST_MISSES = 3;
const LEAST_LINES = 9;
const LEAST_EDGES = 8;
const EDGE = 32;

/** The neighbouring lines that cross the same bars as the one in their middle. */
function barcodeBandExtent(
  { pixels, width, height }: GreyPicture,
  isVertical: boolean,
  from: number,
  to: number,
  line: number,
): { readonly start: number; readonly end: number } | undefined {
  const [lines, positions] = isVertical ? [width, height] : [height, width];
  const [toNextLine, toNext] = isVertical ? [1, width] : [width, 1];
  const first = Math.max(0, Math.floor(from));
  const last = Math.min(positions - 1, Math.ceil(to));
  if (!(last - first >= LEAST_WIDTH)) return undefined;
  const measure = (at: number) => {
    let gradient = 0;
    let edges = 0;
    for (let position = first + 1; position <= last; position += 1) {
      const place = at * toNextLine + position * toNext;
      const difference = Math.abs(pixels[place]! - pixels[place - toNext]!);
      gradient += difference;
      if (difference >= EDGE) edges += 1;
    }
    return { gradient, edges };
  };
  const middle = Math.min(lines - 1, Math.max(0, Math.round(line)));
  const centre = measure(middle);
  if (centre.edges < LEAST_EDGES) return undefined;
  const belongs = (at: number) => {
    const { gradient, edges } = measure(at);
    return edges >= Math.max(LEAST_EDGES, 0.6 * centre.edges) && gradient >= 0.55 * centre.gradient;
  };
  /** A scratch or a reflection may hide a line or two. */
  const grow = (step: 1 | -1) => {
    let reached = middle;
    for (let at = middle + step, misses = 0; at >= 0 && at < lines && misses < MOST_MISSES; at += step) {
      if (belongs(at)) reached = at;
      misses = reached === at ? 0 : misses + 1;
    }
    return reached;
  };
  const [start, end] = [grow(-1), grow(1) + 1];
  return end - start >= LEAST_LINES ? { start, end } : undefined;
}

const LEAST_CONTRAST = 60;

/** Sharp bars rise within a pixel or two, blurred ones over many: then even the steepest steps stay far below the contrast. */
export function barcodePixelsAreClear({ pixels, width, height }: GreyPicture): boolean {
  const counts = new Uint32Array(256);
  let [darkest, brightest] = [255, 0];
  for (let at = width + 1; at < width * height; at += 1) {
    const value = pixels[at]!;
    if (value < darkest) darkest = value;
    if (value > brightest) brightest = value;
    const step = Math.max(Math.abs(value - pixels[at - 1]!), Math.abs(value - pixels[at - width]!));
    counts[step]! += 1;
  }
  const contrast = brightest - darkest;
  const steep = counts.subarray(Math.ceil(0.3 * contrast)).reduce((sum, count) => sum + count, 0);
  return contrast >= LEAST_CONTRAST && steep >= 0.05 * width * height;
}
