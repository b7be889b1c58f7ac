import { toCanvas } from "bwip-js/browser";

export interface DrawnBarcode {
  /** As the drawing library names its kinds. */
  readonly kind: string;
  readonly text: string;
  readonly angle?: number;
  /** A CSS filter: a dim kitchen, a shaking hand. */
  readonly filter?: string;
  readonly barHeight?: number;
  readonly width?: number;
  readonly height?: number;
  /** Of the thinnest bar, in pixels. */
  readonly scale?: number;
}

/** A photo of a package with a barcode in its middle, or with none for an empty text. */
export function drawBarcode({ kind, text, ...look }: DrawnBarcode): HTMLCanvasElement {
  const { angle = 0, filter = "none", barHeight = 20, width = 900, height = 700, scale = 3 } = look;
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d")!;
  context.filter = filter;
  context.fillStyle = "#d9d2c3";
  context.fillRect(0, 0, width, height);
  if (text === "") return canvas;
  const code = toCanvas(document.createElement("canvas"), {
    bcid: kind,
    text,
    scale,
    height: barHeight,
    includetext: true,
    paddingwidth: 12,
    paddingheight: 4,
    backgroundcolor: "FFFFFF",
  });
  context.translate(width / 2, height / 2);
  context.rotate((angle * Math.PI) / 180);
  context.drawImage(code, -code.width / 2, -code.height / 2);
  return canvas;
}

export function toPhoto(canvas: HTMLCanvasElement): Promise<Blob> {
  return new Promise((resolve) => canvas.toBlob((blob) => resolve(blob!), "image/jpeg", 0.9));
}
