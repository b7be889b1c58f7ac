interface Size {
  readonly width: number;
  readonly height: number;
}

/** In a worker there are no elements. */
type Surface = HTMLCanvasElement | OffscreenCanvas;

/**
 * Draws a picture onto a surface of this size, for a format to be written. JPEG has no clear parts: they would turn
 * black without a background. Null where the platform has no such surface.
 */
export function drawScaled(
  image: CanvasImageSource,
  { width, height }: Size,
  format: string,
  background = format === "image/jpeg" ? "#ffffff" : undefined,
): Surface | null {
  const canvas: Surface =
    typeof document === "undefined"
      ? new OffscreenCanvas(width, height)
      : Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d") as CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D | null;
  if (!context) return null;
  if (background) {
    context.fillStyle = background;
    context.fillRect(0, 0, width, height);
  }
  context.imageSmoothingQuality = "high";
  context.drawImage(image, 0, 0, width, height);
  return canvas;
}

/** Null where the browser can't write this type. */
export async function encodeCanvas(canvas: Surface, type: string, quality: number): Promise<Blob | null> {
  const blob =
    "convertToBlob" in canvas
      ? await canvas.convertToBlob({ type, quality })
      : await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
  return blob && blob.size > 0 && blob.type === type ? blob : null;
}

/** The size of a picture whose longer side is at most this. Pictures are never enlarged. */
export function fitWithin(width: number, height: number, longestSide: number): Size {
  const scale = Math.min(1, longestSide / Math.max(width, height));
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}
