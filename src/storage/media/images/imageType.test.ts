import { expect, test } from "vitest";
import { detectUploadedScanImageMime } from "./imageType";

/** The start of a file of the HEIF family; `size` is what its first box says of itself. */
function typeBox(brands: string, size = brands.length + 12): string {
  const [major, ...compatible] = brands.match(/.{4}/g)!;
  return `${String.fromCharCode(size >>> 24, (size >>> 16) & 255, (size >>> 8) & 255, size & 255)}ftyp${major}\0\0\0\0${compatible.join("")}`;
}

test.each([
  ["a JPEG", "\xff\xd8\xff\xe0", "image/jpeg"],
  ["a PNG", "\x89PNG\r\n\x1a\n", "image/png"],
  ["a WebP", "RIFF\n\0\0\0WEBP", "image/webp"],
  ["another RIFF file", "RIFF\n\0\0\0WAVE", ""],
  ["a GIF", "GIF89a", "image/gif"],
  ["a BMP", "BM6", "image/bmp"],
  ["a HEIC photo", typeBox("heicmif1"), "image/heic"],
  ["a HEIC photo that says so second", typeBox("xxxxHEIC"), "image/heic"],
  ["an AVIF that names the HEIF brand too", typeBox("mif1avif"), "image/avif"],
  ["a video", typeBox("isommp42"), ""],
  ["a type box that ends with the file", typeBox("heicmif1", 0), "image/heic"],
  ["a brand beyond the type box", typeBox("isommif1", 16), ""],
  ["a type box too short for a brand", typeBox("heicmif1", 8), ""],
  ["a type box too long to be one", typeBox("heicmif1", 5000), ""],
  ["a brand cut off halfway", typeBox("isommif1").slice(0, 19), ""],
  ["nothing", "", ""],
])("%s is known by its first bytes", (_, start, type) => {
  const bytes = Uint8Array.from(start, (character) => character.charCodeAt(0));
  expect(detectUploadedScanImageMime(bytes)).toBe(type);
  // Files come as parts of larger buffers.
  expect(detectUploadedScanImageMime(Uint8Array.from([9, ...bytes]).subarray(1))).toBe(type);
});
