import { drawScaled, encodeCanvas, fitWithin } from "../../storage/media/images/canvas";

const LONGEST_SIDE = 2400;
const QUALITY = 0.95;

/** What the camera shows at this moment, as a file. */
export async function takePhoto(video: HTMLVideoElement): Promise<File> {
  const size = fitWithin(video.videoWidth, video.videoHeight, LONGEST_SIDE);
  const canvas = drawScaled(video, size, "image/jpeg");
  if (!canvas) throw new Error("The photo could not be captured. Upload a photo instead.");
  const photo = await encodeCanvas(canvas, "image/jpeg", QUALITY);
  if (!photo) throw new Error("The camera photo could not be created. Try again or upload a photo.");
  return new File([photo], `provendi-ai-${Date.now()}.jpg`, { type: "image/jpeg" });
}
