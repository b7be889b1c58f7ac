import { fitWithin } from "../../storage/media/images/canvas";
import { detectBarcodes } from "./barcodeDetector";
import { readBarcode } from "./barcodeReader";

/** Enough for the thinnest bars of a package that fills half the photo. */
const SMALL_SIDE = 1600;

/** The digits of the barcode that a photo shows, or nothing. The page goes on between the tries. */
export async function decodeBarcodeFromPhoto(photo: Blob, signal?: AbortSignal): Promise<string | undefined> {
  const picture = await createImageBitmap(photo).catch(() => {
    throw new Error("Image could not be loaded.");
  });
  try {
    signal?.throwIfAborted();
    const [detected] = await detectBarcodes(picture);
    if (detected) return detected.digits;
    for (const draw of listTries(picture)) {
      await nextFrame();
      signal?.throwIfAborted();
      const found = await readBarcode(draw());
      if (found) return found.digits;
    }
    return undefined;
  } finally {
    picture.close();
  }
}

/** The whole size helps only where the small one has lost something. */
function listTries(picture: ImageBitmap): readonly (() => ImageData)[] {
  const { width, height } = fitWithin(picture.width, picture.height, SMALL_SIDE);
  const tries = [() => drawUpright(picture, width, height), () => drawSlanted(picture, width, height)];
  return width < picture.width ? [...tries, () => drawUpright(picture, picture.width, picture.height)] : tries;
}

function drawUpright(picture: ImageBitmap, width: number, height: number): ImageData {
  return draw(width, height, (context) => context.drawImage(picture, 0, 0, width, height));
}

/** Turned by 45°: quarter turns are the reader's own. */
function drawSlanted(picture: ImageBitmap, width: number, height: number): ImageData {
  const side = Math.ceil((width + height) * Math.SQRT1_2);
  return draw(side, side, (context) => {
    context.translate(side / 2, side / 2);
    context.rotate(Math.PI / 4);
    context.drawImage(picture, -width / 2, -height / 2, width, height);
  });
}

function draw(width: number, height: number, paint: (context: CanvasRenderingContext2D) => void): ImageData {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d", { willReadFrequently: true });
  if (!context) throw new Error("This browser can't look for barcodes in a photo.");
  context.fillStyle = "#ffffff";
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = "high";
  paint(context);
  const pixels = context.getImageData(0, 0, width, height);
  // Phones keep a surface's memory until they have time for it.
  canvas.width = 0;
  return pixels;
}

/** A hidden window draws no frames. */
function nextFrame(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, 100);
    requestAnimationFrame(() => {
      clearTimeout(timer);
      setTimeout(resolve);
    });
  });
}
