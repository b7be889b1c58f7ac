import { readFile } from "node:fs/promises";
import sharp, { type OverlayOptions } from "sharp";
import type { Drawing, Picture } from "../choosePicture";
import { findMainColour, formatColour, type Pixels, recolour } from "./colours";
import { findEmojiFile } from "./emoji";
import { INSIDES } from "./insides";
import { isShape, SHAPES } from "./shapes";

/** The drawings of the package are this wide. A larger picture would only blur them. */
const DRAWING = 256;
const PICTURE = 400;
const THUMBNAIL = 240;
/** Their addresses end in .jpg from the time before they were cut out; browsers look at the content. */
const WEBP = { quality: 70, alphaQuality: 80, effort: 2 };

/** How wide a drawing is and where its middle stands, in parts of the picture. Stock labels lie on the lower left. */
const ALONE = { width: 0.58, x: 0.5, y: 0.4 };
const VESSEL = { width: 0.57, x: 0.42, y: 0.39 };
const BESIDE = { width: 0.4, x: 0.73, y: 0.62 };
/** Room for the shadow around a drawing, in parts of its width. */
const MARGIN = 0.125;

/** A picture without a ground, full and small: what it lies on tells how much there is. */
export async function drawPicture({ main, beside }: Picture): Promise<[full: Buffer, small: Buffer]> {
  const layers = beside ? [place(await fillVessel(main, beside), VESSEL), place(beside, BESIDE)] : [place(main, ALONE)];
  const data = await sharp({ create: { width: PICTURE, height: PICTURE, channels: 4, background: "#0000" } })
    .composite(await Promise.all(layers))
    .raw()
    .toBuffer();
  const picture = sharp(data, { raw: { width: PICTURE, height: PICTURE, channels: 4 } });
  return Promise.all([picture.clone().webp(WEBP).toBuffer(), picture.clone().resize(THUMBNAIL).webp(WEBP).toBuffer()]);
}

/** What is in a vessel has the colour of the food beside it, unless the table knows better. */
async function fillVessel(vessel: Drawing, { name, colour }: Drawing): Promise<Drawing> {
  if (vessel.colour || !isShape(vessel.name)) return vessel;
  const inside = colour ?? INSIDES[name] ?? formatColour(findMainColour(await readPixels(name)));
  return { name: vessel.name, colour: inside };
}

async function place(drawing: Drawing, { width, x, y }: typeof ALONE): Promise<OverlayOptions> {
  const size = Math.round(width * (1 + 2 * MARGIN) * PICTURE);
  const corner = (middle: number) => Math.round(middle * PICTURE - size / 2);
  const raw = { width: size, height: size, channels: 4 } as const;
  return { input: await drawLayer(drawing, size), raw, left: corner(x), top: corner(y) };
}

const layers = new Map<string, Promise<Buffer>>();

/** A drawing with its shadow. Many pictures share one. */
function drawLayer(drawing: Drawing, size: number): Promise<Buffer> {
  const key = `${drawing.name} ${drawing.colour} ${size}`;
  const layer = layers.get(key) ?? addShadow(drawing, size);
  layers.set(key, layer);
  return layer;
}

async function addShadow({ name, colour }: Drawing, size: number): Promise<Buffer> {
  const svg = isShape(name) ? drawShape(SHAPES[name], colour) : await embedEmoji(name, colour);
  return sharp(Buffer.from(svg)).resize(size).raw().toBuffer();
}

async function embedEmoji(emoji: string, colour: string | undefined): Promise<string> {
  const pixels = await readPixels(emoji);
  const raw = { width: DRAWING, height: DRAWING, channels: 4 } as const;
  const png = await sharp(colour ? recolour(pixels, colour) : pixels, { raw })
    .png({ compressionLevel: 1 })
    .toBuffer();
  return frame(
    `<image width="${DRAWING}" height="${DRAWING}" href="data:image/png;base64,${png.toString("base64")}"/>`,
  );
}

async function readPixels(emoji: string): Promise<Pixels> {
  return sharp(await readFile(findEmojiFile(emoji)))
    .resize(DRAWING, DRAWING)
    .ensureAlpha()
    .raw()
    .toBuffer();
}

/** Gives every part of a flat shape a lit upper and a shaded lower edge, each in the part's own colour. */
function drawShape(shape: string, colour = "#d9a05a"): string {
  return frame(`
    <style>.shape > * { filter: url(#round) } .shape > .flat { filter: none }</style>
    <filter id="round" filterUnits="userSpaceOnUse" x="-24" y="-24" width="304" height="304" color-interpolation-filters="sRGB">
      <feGaussianBlur in="SourceAlpha" stdDeviation="13" result="soft"/>
      <feOffset in="soft" dx="-8" dy="-14"/><feComposite in="SourceAlpha" operator="out" result="under"/>
      <feOffset in="soft" dx="10" dy="14"/><feComposite in="SourceAlpha" operator="out" result="over"/>
      <feBlend in="SourceGraphic" in2="SourceGraphic" mode="multiply"/><feComposite in2="under" operator="in" result="deep"/>
      <feFlood flood-color="#d87ab0" flood-opacity=".42"/><feComposite in2="under" operator="in" result="tint"/>
      <feBlend in="SourceGraphic" in2="SourceGraphic" mode="screen"/><feComposite in2="over" operator="in" result="bright"/>
      <feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="deep"/><feMergeNode in="tint"/><feMergeNode in="bright"/></feMerge>
    </filter>
    <g class="shape" color="${colour}">${shape}</g>`);
}

function frame(content: string): string {
  const margin = MARGIN * DRAWING;
  const width = DRAWING + 2 * margin;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${width}" viewBox="${-margin} ${-margin} ${width} ${width}">
    <filter id="shadow" filterUnits="userSpaceOnUse" x="-32" y="-32" width="320" height="320">
      <feDropShadow dx="0" dy="11" stdDeviation="9" flood-color="#4a2040" flood-opacity=".24"/>
    </filter>
    <g filter="url(#shadow)">${content}</g></svg>`;
}
