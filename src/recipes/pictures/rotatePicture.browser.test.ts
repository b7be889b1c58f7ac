import { expect, test } from "vitest";
import { loadImageElement } from "../../storage/media/imagePreparation";
import { rotateRecipePictureClockwise } from "./rotatePicture";

/** White, with a red corner at the top left. */
function drawPicture(width: number, height: number): string {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d")!;
  context.fillStyle = "white";
  context.fillRect(0, 0, width, height);
  context.fillStyle = "red";
  context.fillRect(0, 0, width / 4, height / 4);
  return canvas.toDataURL("image/jpeg");
}

async function readCorners(url: string) {
  const image = await loadImageElement(url);
  const { naturalWidth: width, naturalHeight: height } = image;
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d")!;
  context.drawImage(image, 0, 0);
  const isRed = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[1]! < 60;
  return { width, height, topLeft: isRed(9, 9), topRight: isRed(width - 9, 9) };
}

test("a picture is stored turned, and not only shown so", async () => {
  const turned = await rotateRecipePictureClockwise(drawPicture(600, 400));
  expect(turned).toMatch(/^data:image\/png;base64,/);
  expect(await readCorners(turned)).toEqual({ width: 400, height: 600, topLeft: false, topRight: true });
  expect(await readCorners(await rotateRecipePictureClockwise(drawPicture(3000, 2000)))).toMatchObject({
    width: 1600,
    height: 2400,
  });
});

test.each([
  ["", "The recipe picture is not available."],
  ["data:image/svg+xml;base64,PHN2Zy8+", "This recipe picture cannot be rotated safely."],
  ["ftp://a.example/b.jpg", "This recipe picture cannot be rotated here."],
  ["data:image/png;base64,AAAA", "The recipe picture could not be read."],
  ["http://localhost:1/closed.jpg", "Its website may block editing."],
])("%j is refused in words", async (source, message) => {
  await expect(rotateRecipePictureClockwise(source)).rejects.toThrow(message);
});
