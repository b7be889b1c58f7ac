/** Red, green, blue and opacity of each pixel in turn, from 0 to 255. */
export type Pixels = Uint8Array;

/** Hue in degrees, saturation and lightness from 0 to 1. */
type Hsl = readonly [hue: number, saturation: number, lightness: number];

const STEPS = 24;
const GREY = STEPS;

/** One step of the colour wheel, or all greys: how much of a drawing it fills, and the sums of its red, green and blue. */
type Step = [weight: number, red: number, green: number, blue: number];

/** The colour that a drawing is remembered by: that of its most common hue. */
export function findMainColour(pixels: Pixels): Hsl {
  const [weight, red, green, blue] = sumSteps(pixels).reduce((most, step) => (step[0] > most[0] ? step : most));
  return toHsl(red / weight, green / weight, blue / weight);
}

/** Turns the main part of a drawing into another colour and keeps its light and shade: an apple's leaf stays green. */
export function recolour(pixels: Pixels, colour: string): Pixels {
  const steps = sumSteps(pixels);
  const part = findMainPart(steps.map(([weight]) => weight));
  const main = findMainColour(pixels);
  const target = readColour(colour);
  const lightnessPower = Math.log(clamp(target[2])) / Math.log(clamp(main[2]));
  const turned = Uint8Array.from(pixels);
  for (let at = 0; at < pixels.length; at += 4) {
    if (pixels[at + 3] === 0) continue;
    const [hue, saturation, lightness] = toHsl(pixels[at]!, pixels[at + 1]!, pixels[at + 2]!);
    if (!part.has(stepOf(hue, saturation, lightness))) continue;
    const away = ((hue - main[0] + 540) % 360) - 180;
    const rgb = toRgb([
      (target[0] + away * 0.2 + 360) % 360,
      Math.min(1, (target[1] * (1 + saturation / Math.max(main[1], 0.15))) / 2),
      lightness ** lightnessPower,
    ]);
    turned.set(rgb, at);
  }
  return turned;
}

function sumSteps(pixels: Pixels): Step[] {
  const steps = Array.from({ length: STEPS + 1 }, (): Step => [0, 0, 0, 0]);
  for (let at = 0; at < pixels.length; at += 4) {
    if (pixels[at + 3]! < 200) continue;
    const [red, green, blue] = [pixels[at]!, pixels[at + 1]!, pixels[at + 2]!];
    const [hue, saturation, lightness] = toHsl(red, green, blue);
    const step = stepOf(hue, saturation, lightness);
    // A little of a strong colour is remembered better than much grey.
    const weight = step === GREY ? 0.3 : chroma(saturation, lightness);
    const sum = steps[step]!;
    sum[0] += weight;
    sum[1] += weight * red;
    sum[2] += weight * green;
    sum[3] += weight * blue;
  }
  return steps;
}

/** The steps around the heaviest one, as far as the next part of the drawing. Greys belong to every part. */
function findMainPart(weights: readonly number[]): Set<number> {
  const little = 0.01 * weights.reduce((sum, weight) => sum + weight, 0);
  const heaviest = weights.indexOf(Math.max(...weights));
  if (heaviest === GREY) return new Set(weights.keys());
  const part = new Set([heaviest, GREY]);
  for (const direction of [1, STEPS - 1]) {
    const next = (step: number) => (step + direction) % STEPS;
    // Where next to nothing is followed by more, another part begins.
    const isGap = (step: number) => weights[step]! < little && weights[next(step)]! >= weights[step]!;
    for (let step = next(heaviest); !part.has(step) && !isGap(step); step = next(step)) part.add(step);
  }
  return part;
}

function stepOf(hue: number, saturation: number, lightness: number): number {
  return chroma(saturation, lightness) < 0.08 ? GREY : Math.floor((hue / 360) * STEPS) % STEPS;
}

function chroma(saturation: number, lightness: number): number {
  return saturation * (1 - Math.abs(2 * lightness - 1));
}

export function formatColour(colour: Hsl): string {
  return `#${toRgb(colour)
    .map((part) => part.toString(16).padStart(2, "0"))
    .join("")}`;
}

function clamp(lightness: number): number {
  return Math.min(0.96, Math.max(0.05, lightness));
}

function readColour(colour: string): Hsl {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));
  return toHsl(red, green, blue);
}

function toHsl(red: number, green: number, blue: number): Hsl {
  const most = Math.max(red, green, blue) / 255;
  const least = Math.min(red, green, blue) / 255;
  const range = most - least;
  const lightness = (most + least) / 2;
  if (range === 0) return [0, 0, lightness];
  const saturation = range / (1 - Math.abs(2 * lightness - 1));
  const [from, difference] =
    most === red / 255 ? [0, green - blue] : most === green / 255 ? [120, blue - red] : [240, red - green];
  return [(from + (difference / 255 / range) * 60 + 360) % 360, saturation, lightness];
}

function toRgb([hue, saturation, lightness]: Hsl): [number, number, number] {
  const reach = saturation * Math.min(lightness, 1 - lightness);
  const part = (offset: number) => {
    const step = (offset + hue / 30) % 12;
    return Math.round(255 * (lightness - reach * Math.max(-1, Math.min(step - 3, 9 - step, 1))));
  };
  return [part(0), part(8), part(4)];
}
