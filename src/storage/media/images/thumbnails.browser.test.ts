import { expect, test } from "vitest";
import { loadImageElement } from "../imagePreparation";
import { createRecipeMediaThumbnailDataUrl, type ThumbnailOptions } from "./thumbnails";

/** A picture whose file is as long as wanted, whatever it shows. */
function createPicture(width: number, height: number, bytes = 0): string {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  canvas.getContext("2d")!.fillRect(0, 0, width / 2, height);
  const [head, body] = canvas.toDataURL("image/png").split(",") as [string, string];
  return `${head},${btoa(atob(body).padEnd(bytes, "\0"))}`;
}

test.each<[string, string, ThumbnailOptions, string]>([
  ["a large photo", createPicture(2000, 1000), {}, "480×240 image/webp"],
  ["a picture that is small already", createPicture(480, 200, 180_000), {}, "480×200 image/png"],
  ["a small one with many bytes", createPicture(480, 200, 180_001), {}, "480×200 image/webp"],
  ["one asked for too small", createPicture(2000, 1000), { maxDimension: 100 }, "160×80 image/webp"],
  ["one asked for too large", createPicture(2000, 1000), { maxDimension: 5000 }, "1024×512 image/webp"],
])("%s becomes a thumbnail", async (_, picture, options, expected) => {
  const thumbnail = await createRecipeMediaThumbnailDataUrl(picture, options);
  const { naturalWidth, naturalHeight } = await loadImageElement(thumbnail);
  expect(`${naturalWidth}×${naturalHeight} ${/^data:([^;]+)/.exec(thumbnail)?.[1]}`).toBe(expected);
});

test("a picture that can't be drawn is its own thumbnail", async () => {
  const damaged = "data:image/png;base64,c291cA==";
  expect(await createRecipeMediaThumbnailDataUrl(damaged)).toBe(damaged);
});
