import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import {
  ImageMagick,
  initializeImageMagick,
  MagickFormat,
  MagickImageInfo,
  MagickReadSettings,
} from "@imagemagick/magick-wasm";

export interface HeifRequest {
  photo: Uint8Array;
  mostPixels: number;
  /** Larger pictures are made smaller, since no screen or reader takes more. */
  longestSide: number;
}

export type HeifAnswer = { jpeg: Uint8Array } | { refusal: "tooManyPixels" | "unreadable" };

const library = createRequire(import.meta.url).resolve("@imagemagick/magick-wasm/magick.wasm");
await initializeImageMagick(await readFile(library));
process.once("message", (request: HeifRequest) => process.send?.(convert(request)));

function convert({ photo, mostPixels, longestSide }: HeifRequest): HeifAnswer {
  // Named, so that nothing in the file can choose another reader.
  const settings = new MagickReadSettings({ format: MagickFormat.Heic });
  try {
    const { width, height } = MagickImageInfo.create(photo, settings);
    if (width * height > mostPixels) return { refusal: "tooManyPixels" };
    return ImageMagick.read(photo, settings, (image) => {
      if (Math.max(width, height) > longestSide) image.resize(longestSide, longestSide);
      // The colour profile stays, the place and time of the photo don't.
      for (const profile of ["exif", "xmp", "iptc"]) image.removeProfile(profile);
      image.quality = 92;
      return image.write(MagickFormat.Jpeg, (jpeg) => ({ jpeg: jpeg.slice() }));
    });
  } catch {
    return { refusal: "unreadable" };
  }
}
