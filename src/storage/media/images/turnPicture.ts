import { encodeCanvas } from "./canvas";

/** The picture turned clockwise by quarter turns, as a JPEG. */
export async function turnPicture(picture: Blob, quarterTurns: number): Promise<Blob> {
  const turns = ((quarterTurns % 4) + 4) % 4;
  if (turns === 0) return picture;
  const image = await createImageBitmap(picture);
  const [width, height] = turns % 2 === 0 ? [image.width, image.height] : [image.height, image.width];
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d");
  context?.translate(width / 2, height / 2);
  context?.rotate((turns * Math.PI) / 2);
  context?.drawImage(image, -image.width / 2, -image.height / 2);
  image.close();
  const turned = context && (await encodeCanvas(canvas, "image/jpeg", 0.9));
  if (turned) return turned;
  throw new Error("The product photo could not be rotated.");
}
