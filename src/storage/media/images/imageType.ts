const SIGNATURES: readonly (readonly [start: RegExp, type: string])[] = [
  [/^\xff\xd8\xff/, "image/jpeg"],
  [/^\x89PNG\r\n\x1a\n/, "image/png"],
  [/^RIFF.{4}WEBP/s, "image/webp"],
  [/^GIF8/, "image/gif"],
  [/^BM/, "image/bmp"],
];
const AVIF_BRANDS = new Set(["avif", "avis"]);
const HEIF_BRANDS = new Set(["heic", "heix", "hevc", "hevx", "heim", "heis", "hevm", "hevs", "mif1", "msf1"]);
const LONGEST_TYPE_BOX = 4096;

/** The type of a picture by its first bytes, whatever its name says. Empty when they tell none. */
export function detectUploadedScanImageMime(bytes: Uint8Array): string {
  const start = String.fromCharCode(...bytes.subarray(0, 16));
  const signature = SIGNATURES.find(([pattern]) => pattern.test(start));
  if (signature) return signature[1];
  const brands = readBrands(bytes);
  // AVIF files name the HEIF brands too.
  if (brands.some((brand) => AVIF_BRANDS.has(brand))) return "image/avif";
  return brands.some((brand) => HEIF_BRANDS.has(brand)) ? "image/heic" : "";
}

/** The formats that a file of the family of AVIF and HEIF says it keeps to. */
function readBrands(bytes: Uint8Array): string[] {
  const read = (at: number) => String.fromCharCode(...bytes.subarray(at, at + 4)).toLowerCase();
  if (bytes.length < 16 || read(4) !== "ftyp") return [];
  const size = new DataView(bytes.buffer, bytes.byteOffset).getUint32(0);
  const end = Math.min(bytes.length, size || LONGEST_TYPE_BOX);
  if (end < 16 || size > LONGEST_TYPE_BOX) return [];
  const brands = [read(8)];
  for (let at = 16; at + 4 <= end; at += 4) brands.push(read(at));
  return brands;
}
