import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  loadImageElement,
  prepareCapturedScanImage,
  prepareIngredientPhoto,
  prepareStoredRecipeSourceImage,
  prepareStoredUserImage,
  prepareUploadedScanImage,
} from "./imagePreparation";

const server = vi.fn<typeof fetch>();
beforeEach(() => {
  vi.stubGlobal("fetch", server);
});
afterEach(() => {
  vi.unstubAllGlobals();
  server.mockReset();
});

/** A picture with a red left half on clear ground, or one that is all noise. */
async function createPicture(width: number, height: number, type = "image/jpeg", noisy = false): Promise<Blob> {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d")!;
  if (noisy) {
    const noise = context.createImageData(width, height);
    for (let at = 0; at < noise.data.length; at += 65_536) {
      crypto.getRandomValues(noise.data.subarray(at, Math.min(noise.data.length, at + 65_536)));
    }
    for (let at = 3; at < noise.data.length; at += 4) noise.data[at] = 255;
    context.putImageData(noise, 0, 0);
  } else {
    context.fillStyle = "#ff0000";
    context.fillRect(0, 0, width / 2, height);
  }
  return new Promise((resolve) => canvas.toBlob((blob) => resolve(blob!), type, 0.95));
}

const toFile = (content: Blob | string, name: string, type?: string) =>
  new File([content], name, { type: type ?? (typeof content === "string" ? "" : content.type) });

async function look(dataUrl: string) {
  const image = await loadImageElement(dataUrl);
  const { naturalWidth: width, naturalHeight: height } = image;
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d")!;
  context.drawImage(image, 0, 0);
  const colourAt = (x: number, y: number) =>
    [...context.getImageData(x, y, 1, 1).data].map((part) => Math.round(part / 255)).join("");
  return { size: `${width}×${height}`, type: /^data:([^;]+)/.exec(dataUrl)![1], colourAt };
}
const [RED, WHITE, BLACK] = ["1001", "1111", "0001"];

test("a JPEG that calls itself HEIC never leaves the device", async () => {
  const photo = toFile(await createPicture(4000, 3000), "IMG_0001.HEIC", "image/heic");
  const prepared = await prepareStoredUserImage(photo, { maxDimension: 1000, quality: 0.84 });
  expect(await look(prepared)).toMatchObject({ size: "1000×750", type: "image/jpeg" });
  expect(server).not.toHaveBeenCalled();
});

test("a HEIC photo is prepared from what the app server makes of it", async () => {
  const heic = "\0\0\0\x18ftypheic\0\0\0\0mif1heic";
  server.mockResolvedValueOnce(new Response(await createPicture(400, 300)));
  expect(await look(await prepareUploadedScanImage(toFile(heic, "photo.jpg", "image/jpeg")))).toMatchObject({
    size: "400×300",
  });
  server.mockResolvedValueOnce(new Response("\xff\xd8\xff broken"));
  server.mockResolvedValueOnce(new Response(new Uint8Array([0xff, 0xd8, 0xff, 0])));
  const prepare = () => prepareUploadedScanImage(toFile("unknown", "photo.heif"));
  await expect(prepare()).rejects.toThrow("The HEIF converter did not return a valid preview image.");
  await expect(prepare()).rejects.toThrow("This phone photo format cannot be read in this browser.");
});

test.each([
  ["a text", toFile("soup", "soup.jpg", "image/jpeg"), "The selected file is not a readable image."],
  ["an empty file", toFile("", "soup.jpg"), "The selected image is empty. Choose the original image again."],
  ["more than 30 MB", toFile(new Blob([new Uint8Array(30_000_001)]), "soup.jpg"), "is larger than 30 MB."],
])("%s is refused with a clear sentence", async (_, file, sentence) => {
  await expect(prepareStoredUserImage(file, { maxDimension: 800, quality: 0.8 })).rejects.toThrow(sentence);
});

test("clear parts turn white, a logo stays clear as WebP, and nothing is enlarged", async () => {
  const logo = toFile(await createPicture(200, 100, "image/png"), "logo.png");
  const photo = await look(await prepareIngredientPhoto(logo));
  expect([photo.size, photo.type, photo.colourAt(20, 50), photo.colourAt(180, 50)]).toEqual([
    "200×100",
    "image/jpeg",
    RED,
    WHITE,
  ]);
  const options = { maxDimension: 100, quality: 0.82 };
  const webp = await look(await prepareStoredUserImage(logo, { ...options, format: "image/webp" }));
  expect([webp.size, webp.type, webp.colourAt(90, 25)]).toEqual(["100×50", "image/webp", "0000"]);
  // No browser writes this format.
  const fallback = await look(await prepareStoredUserImage(logo, { ...options, format: "image/avif" }));
  expect([fallback.type, fallback.colourAt(90, 25)]).toEqual(["image/jpeg", WHITE]);
});

test("a photo taken sideways stands upright", async () => {
  const jpeg = await createPicture(400, 200);
  // The camera notes a quarter turn clockwise beside the picture.
  const turned = "\xff\xe1\0\x22Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06\0\0\0\0\0\0";
  const note = Uint8Array.from(turned, (character) => character.charCodeAt(0));
  const photo = new File([jpeg.slice(0, 2), note, jpeg.slice(2)], "photo.jpg");
  const { size, colourAt } = await look(await prepareUploadedScanImage(photo));
  expect([size, colourAt(100, 50), colourAt(100, 350)]).toEqual(["200×400", RED, BLACK]);
});

test("a photo full of noise ends within its budget", async () => {
  const noisy = toFile(await createPicture(2400, 1800, "image/jpeg", true), "noise.jpg");
  const stored = await prepareStoredRecipeSourceImage(noisy);
  expect(stored.length).toBeLessThanOrEqual(2_150_000);
  const scanned = await prepareUploadedScanImage(noisy, 2400);
  expect(scanned.length).toBeLessThanOrEqual(3_900_000);
  // Within it, the picture stays as large as can be.
  expect(stored.length).toBeGreaterThan(1_500_000);
  expect(scanned.length).toBeGreaterThan(2_500_000);
  const tight = { maxDimension: 600, quality: 0.9, maxDataUrlLength: 500 };
  await expect(prepareStoredUserImage(noisy, tight)).rejects.toThrow(
    "The selected image is too detailed to store safely. Crop it and try again.",
  );
});

test("a photo is redrawn beside the page, and only without a worker by the page itself", async () => {
  const photo = toFile(await createPicture(3000, 2000), "page.jpg");
  const encode = vi.spyOn(HTMLCanvasElement.prototype, "toBlob");
  const aside = await prepareStoredRecipeSourceImage(photo);
  expect(encode).not.toHaveBeenCalled();
  vi.stubGlobal("Worker", undefined);
  const here = await prepareStoredRecipeSourceImage(photo);
  expect(encode).toHaveBeenCalled();
  encode.mockRestore();
  for (const prepared of [aside, here]) {
    const { size, colourAt } = await look(prepared);
    expect([size, colourAt(100, 50), colourAt(2300, 50)]).toEqual(["2400×1600", RED, BLACK]);
  }
});

test.each([
  ["data:image/gif;base64,R0lG", "The captured image could not be prepared. Take the photo again."],
  ["data:image/jpeg;base64,so*p", "The captured image could not be prepared. Take the photo again."],
  ["blob:http://localhost/1", "The captured image could not be prepared. Take the photo again."],
  ["data:image/jpeg;base64,", "The captured image is empty. Take the photo again."],
])("a camera frame such as %s is refused", async (frame, sentence) => {
  await expect(prepareCapturedScanImage(frame)).rejects.toThrow(sentence);
});
