import { type Redrawing, redraw } from "./redraw";

export interface RedrawingRequest {
  readonly picture: Blob;
  readonly redrawing: Redrawing;
}

/** Answers with the redrawn picture, or with null for one that has to be drawn in the page. */
self.onmessage = async ({ data: { picture, redrawing } }: MessageEvent<RedrawingRequest>) => {
  postMessage(await redrawPicture(picture, redrawing).catch(() => null));
};

async function redrawPicture(picture: Blob, redrawing: Redrawing): Promise<string> {
  const image = await createImageBitmap(picture);
  return redraw({ image, width: image.width, height: image.height }, redrawing);
}
