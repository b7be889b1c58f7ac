import { encodeCanvas, fitWithin } from "../../storage/media/images/canvas";
import { toDataUrl } from "../../storage/media/vault/vaultObject";

/** The long side, full size first. A picture with much detail is kept smaller. */
const LONGEST_SIDES = [2400, 2040, 1680, 1320, 960, 672];
const LONGEST_SOURCE = 4_000_000;
const LONGEST_RESULT = 3_900_000;
const MOST_PIXELS = 24_000_000;
const LONGEST_PIXEL_SIDE = 16_384;
const PATIENCE_MS = 15_000;

const DRAWABLE = /^data:image\/(?:jpeg|jpg|png|webp|gif|bmp|avif);base64,[a-z0-9+/=\s]+$/i;

/** The picture itself, turned a quarter clockwise, as a data URL. Throws a sentence for the user. */
export async function rotateRecipePictureClockwise(source: string): Promise<string> {
  if (typeof document === "undefined") {
    throw new Error("Picture rotation is unavailable here. Open the recipe in Provendi and try again.");
  }
  const image = await loadPicture(checkSource(source.trim()));
  try {
    return await turn(image);
  } finally {
    image.src = "";
  }
}

interface PictureSource {
  readonly url: string;
  /** It comes from a site that may refuse to have its pictures read. */
  readonly isExternal: boolean;
}

function checkSource(source: string): PictureSource {
  if (source === "") throw new Error("The recipe picture is not available. Choose a picture and try again.");
  if (/^data:/i.test(source)) {
    if (source.length <= LONGEST_SOURCE && DRAWABLE.test(source)) return { url: source, isExternal: false };
    throw new Error("This recipe picture cannot be rotated safely. Choose a JPEG, PNG or WebP copy and try again.");
  }
  if (!URL.canParse(source, document.baseURI)) {
    throw new Error("The recipe picture could not be found. Choose a saved copy and try again.");
  }
  const { protocol, href } = new URL(source, document.baseURI);
  if (protocol === "blob:") return { url: href, isExternal: false };
  if (/^https?:$/.test(protocol)) return { url: href, isExternal: true };
  throw new Error("This recipe picture cannot be rotated here. Choose a saved copy and try again.");
}

function loadPicture({ url, isExternal }: PictureSource): Promise<HTMLImageElement> {
  const image = new Image();
  if (isExternal) {
    image.crossOrigin = "anonymous";
    image.referrerPolicy = "no-referrer";
  }
  return new Promise((resolve, reject) => {
    const fail = (message: string) => {
      clearTimeout(timer);
      image.onload = null;
      image.onerror = null;
      image.src = "";
      reject(new Error(message));
    };
    const timer = setTimeout(
      () => fail("The recipe picture took too long to load. Try again, or choose a saved copy of the photo."),
      PATIENCE_MS,
    );
    image.onload = () => {
      clearTimeout(timer);
      resolve(image);
    };
    image.onerror = () =>
      fail(
        isExternal
          ? "This picture could not be loaded for rotation. Its website may block editing. Choose a saved copy of the photo and try again."
          : "The recipe picture could not be read. Choose a saved copy of the photo and try again.",
      );
    image.src = url;
  });
}

async function turn(image: HTMLImageElement): Promise<string> {
  const { naturalWidth, naturalHeight } = image;
  if (naturalWidth < 1 || naturalHeight < 1) {
    throw new Error("The recipe picture has no readable dimensions. Choose a saved copy and try again.");
  }
  const longest = Math.max(naturalWidth, naturalHeight);
  if (naturalWidth * naturalHeight > MOST_PIXELS || longest > LONGEST_PIXEL_SIDE) {
    throw new Error("This picture is too large to rotate safely on this device. Choose a smaller copy and try again.");
  }
  const canvas = document.createElement("canvas");
  try {
    // Several sides come to the same size where the picture is small.
    for (const side of new Set(LONGEST_SIDES.map((limit) => Math.min(limit, longest)))) {
      drawTurned(canvas, image, fitWithin(naturalWidth, naturalHeight, side));
      const blob = await encodeCanvas(canvas, "image/png", 1).catch(() => null);
      if (!blob) {
        throw new Error("This picture cannot be saved after rotation. Choose a saved copy of the photo and try again.");
      }
      if ((blob.size * 4) / 3 > LONGEST_RESULT) continue;
      const url = toDataUrl(blob.type, new Uint8Array(await blob.arrayBuffer()));
      if (url.length <= LONGEST_RESULT) return url;
    }
  } finally {
    // Phones keep the memory of a drawing surface for long otherwise.
    canvas.width = 0;
    canvas.height = 0;
  }
  throw new Error("This picture is too detailed to save after rotation. Choose a smaller copy and try again.");
}

/** Its top edge becomes the right edge. */
function drawTurned(canvas: HTMLCanvasElement, image: HTMLImageElement, size: ReturnType<typeof fitWithin>): void {
  canvas.width = size.height;
  canvas.height = size.width;
  const context = canvas.getContext("2d");
  if (!context) throw new Error("This device could not rotate the picture. Close this recipe and try again.");
  context.imageSmoothingEnabled = size.width < image.naturalWidth;
  context.imageSmoothingQuality = "high";
  context.translate(canvas.width, 0);
  context.rotate(Math.PI / 2);
  context.drawImage(image, 0, 0, size.width, size.height);
}
