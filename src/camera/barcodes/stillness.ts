/** Where a barcode lies in a frame, in parts of the frame's width and height. */
export interface BarcodeRegion {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** A region's grey values are brought to this size, so that those of two frames can be compared. */
export const SAMPLE_WIDTH = 128;
export const SAMPLE_HEIGHT = 32;

/** The bars of a code are about as thin as a column, so a hand's sway would change each of them. */
const BLURRED_COLUMNS = 21;
const BLURRED_ROWS = 7;

const LARGEST_SHIFT = 18;
const LARGEST_MEAN = 9;
const LARGEST_DIFFERENCE = 24;
const MOST_DIFFERENT = 0.16;

/** Whether two samples show the same, in whatever light. */
export function barcodeFramesStillish(a: ArrayLike<number>, b: ArrayLike<number>): boolean {
  const { length } = a;
  if (length === 0 || length !== b.length) return false;
  const before = blur(a);
  const differences = blur(b).map((value, at) => value - before[at]!);
  const shift = differences.reduce((sum, difference) => sum + difference, 0) / length;
  if (Math.abs(shift) > LARGEST_SHIFT) return false;
  const residuals = differences.map((difference) => Math.abs(difference - shift));
  const mean = residuals.reduce((sum, residual) => sum + residual, 0) / length;
  const different = residuals.filter((residual) => residual > LARGEST_DIFFERENCE).length;
  return mean <= LARGEST_MEAN && different <= MOST_DIFFERENT * length;
}

function blur(sample: ArrayLike<number>): Float64Array {
  const rows = sample.length / SAMPLE_WIDTH;
  const across = average(Float64Array.from(sample), rows, SAMPLE_WIDTH, SAMPLE_WIDTH, 1, BLURRED_COLUMNS);
  return average(across, SAMPLE_WIDTH, rows, 1, SAMPLE_WIDTH, BLURRED_ROWS);
}

/** Each value becomes the mean of those around it on its line. At the ends there are fewer. */
function average(
  values: Float64Array,
  lines: number,
  length: number,
  toNextLine: number,
  toNext: number,
  window: number,
): Float64Array {
  const result = new Float64Array(values.length);
  const reach = (window - 1) / 2;
  for (let line = 0; line < lines; line += 1) {
    const start = line * toNextLine;
    let sum = 0;
    let count = 0;
    for (let at = -reach; at < length; at += 1) {
      const [entering, leaving] = [at + reach, at - reach - 1];
      if (entering < length) {
        sum += values[start + entering * toNext]!;
        count += 1;
      }
      if (leaving >= 0) {
        sum -= values[start + leaving * toNext]!;
        count -= 1;
      }
      if (at >= 0) result[start + at * toNext] = sum / count;
    }
  }
  return result;
}

/** Whether a barcode has stayed where it was: `a` is the earlier place. */
export function barcodeRegionsStillish(a: BarcodeRegion, b: BarcodeRegion): boolean {
  const isSound = [a, b].every(({ x, y, width, height }) => Number.isFinite(x + y) && width > 0 && height > 0);
  const across = Math.abs(a.x + a.width / 2 - b.x - b.width / 2);
  const down = Math.abs(a.y + a.height / 2 - b.y - b.height / 2);
  return (
    isSound &&
    across <= Math.min(0.014, 0.08 * a.width) &&
    down <= Math.min(0.014, 0.12 * a.height) &&
    Math.abs(b.width - a.width) <= 0.1 * a.width &&
    Math.abs(b.height - a.height) <= 0.12 * a.height
  );
}
