import { expect, test, vi } from "vitest";
import { takePhoto } from "./photo";

test("a photo shows what the camera shows, and only an older browser draws it in the page", async () => {
  const scene = Object.assign(document.createElement("canvas"), { width: 640, height: 360 });
  const context = scene.getContext("2d")!;
  const draw = () => {
    context.fillStyle = "#ff0000";
    context.fillRect(0, 0, 320, 360);
    context.fillStyle = "#0000ff";
    context.fillRect(320, 0, 320, 360);
  };
  const video = Object.assign(document.createElement("video"), { muted: true, srcObject: scene.captureStream() });
  // A canvas sends a frame whenever it is drawn.
  const drawing = setInterval(draw, 50);
  await video.play();
  const encode = vi.spyOn(HTMLCanvasElement.prototype, "toBlob");
  const aside = await takePhoto(video);
  expect(encode).not.toHaveBeenCalled();
  vi.stubGlobal("VideoFrame", undefined);
  const here = await takePhoto(video);
  expect(encode).toHaveBeenCalled();
  vi.unstubAllGlobals();
  encode.mockRestore();
  clearInterval(drawing);
  for (const photo of [aside, here]) expect(await look(photo)).toEqual(["640×360", "red", "blue"]);
});

async function look(photo: File): Promise<string[]> {
  const image = await createImageBitmap(photo);
  const { width, height } = image;
  const context = new OffscreenCanvas(width, height).getContext("2d")!;
  context.drawImage(image, 0, 0);
  const colourAt = (x: number) => {
    const [red = 0, , blue = 0] = context.getImageData(x, height / 2, 1, 1).data;
    return red > 200 && blue < 50 ? "red" : blue > 200 && red < 50 ? "blue" : `${red} ${blue}`;
  };
  return [`${width}×${height}`, colourAt(width / 4), colourAt((3 * width) / 4)];
}
