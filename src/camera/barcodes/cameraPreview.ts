import { fitWithin } from "../../storage/media/images/canvas";
import { detectBarcodes } from "./barcodeDetector";
import { readBarcode } from "./barcodeReader";
import {
  barcodePixelsAreClear,
  findBarcodeRegion,
  type GreyPicture,
  LEAST_HEIGHT,
  LEAST_WIDTH,
  normalizeBarcodeRegion,
  toGrey,
} from "./barcodeRegion";
import type { BarcodePreviewSample } from "./steadyBarcodeGate";
import type { BarcodePreviewFrame } from "./steadyBarcodeMonitor";
import { type BarcodeRegion, SAMPLE_HEIGHT, SAMPLE_WIDTH } from "./stillness";

interface BarcodeCameraPreview {
  readonly frame: () => BarcodePreviewFrame | undefined;
  readonly dispose: () => void;
}

/** Small enough to be read four times a second, and large enough for a package in front of the camera. */
const LONGEST_SIDE = 640;

/** Gives the frames of a camera's preview, to look for barcodes in them. */
export function createBarcodeCameraPreview(video: HTMLVideoElement): BarcodeCameraPreview {
  const clock = followFrames(video);
  const canvas = document.createElement("canvas");
  const context = canvas.getContext("2d", { willReadFrequently: true });
  return {
    frame() {
      const mediaTime = clock.read();
      if (!context || mediaTime === undefined || !video.videoWidth || video.readyState < video.HAVE_CURRENT_DATA) {
        return undefined;
      }
      const { width, height } = fitWithin(video.videoWidth, video.videoHeight, LONGEST_SIDE);
      if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
      context.drawImage(video, 0, 0, width, height);
      const picture = context.getImageData(0, 0, width, height);
      const grey = toGrey(picture);
      const inspect = (region: BarcodeRegion) => inspectRegion(grey, region);
      return { mediaTime, inspect, decode: () => decodeFrame(picture, grey) };
    },
    dispose() {
      clock.stop();
      canvas.width = 0;
    },
  };
}

export async function decodeFrame(
  picture: ImageData,
  grey = toGrey(picture),
): Promise<BarcodePreviewSample | undefined> {
  const give = (code: string, region: BarcodeRegion | undefined): BarcodePreviewSample | undefined => {
    const look = region && inspectRegion(grey, region);
    return look && { code, region, ...look };
  };
  for (const { digits, box } of await detectBarcodes(picture)) {
    const sample = box && give(digits, normalizeBarcodeRegion(box, grey));
    if (sample) return sample;
  }
  const found = await readBarcode(picture, { isQuick: true });
  if (!found) return undefined;
  const { topLeft, topRight, bottomLeft, bottomRight } = found.position;
  // Tall bars would make an upright code look like one on its side: only the line along it tells.
  const between = (a: typeof topLeft, b: typeof topLeft) => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
  return give(found.digits, findBarcodeRegion(grey, between(topLeft, bottomLeft), between(topRight, bottomRight)));
}

function inspectRegion({ pixels, width, height }: GreyPicture, region: BarcodeRegion) {
  const left = Math.floor(region.x * width);
  const top = Math.floor(region.y * height);
  const w = Math.min(width - left, Math.floor(region.width * width));
  const h = Math.min(height - top, Math.floor(region.height * height));
  if (!(w >= LEAST_WIDTH && h >= LEAST_HEIGHT)) return undefined;
  const own = new Uint8Array(w * h);
  for (let y = 0; y < h; y += 1)
    own.set(pixels.subarray((top + y) * width + left, (top + y) * width + left + w), y * w);
  const sample = new Uint8Array(SAMPLE_WIDTH * SAMPLE_HEIGHT);
  for (let at = 0; at < sample.length; at += 1) {
    const y = Math.floor((Math.floor(at / SAMPLE_WIDTH) * h) / SAMPLE_HEIGHT);
    sample[at] = own[y * w + Math.floor(((at % SAMPLE_WIDTH) * w) / SAMPLE_WIDTH)]!;
  }
  return { pixels: sample, clear: barcodePixelsAreClear({ pixels: own, width: w, height: h }) };
}

/** Tells when the camera took the frame that is shown, so that a camera that stands still isn't taken for a steady hand. */
function followFrames(video: HTMLVideoElement) {
  let mediaTime: number | undefined;
  if ("requestVideoFrameCallback" in video) {
    let callback = 0;
    const follow = () => {
      callback = video.requestVideoFrameCallback((_now, frame) => {
        mediaTime = frame.mediaTime;
        follow();
      });
    };
    follow();
    return { read: () => mediaTime, stop: () => video.cancelVideoFrameCallback(callback) };
  }
  let seen = -1;
  const { getVideoPlaybackQuality: measure } = video as Partial<HTMLVideoElement>;
  const read = () => {
    if (!measure) throw new Error("This browser does not expose camera frame progression.");
    const { totalVideoFrames } = measure.call(video);
    if (totalVideoFrames > seen) mediaTime = (video as HTMLVideoElement).currentTime;
    seen = totalVideoFrames;
    return mediaTime;
  };
  return { read, stop: () => {} };
}
