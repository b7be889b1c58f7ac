import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { announcePicture } from "../../../storage/media/arrivals";
import { saveScanPhotos } from "../../../storage/media/scanPhotoSets";
import { render } from "../../../testing/render";
import { SlipPhotos } from "./SlipPhotos";

test("a slip's photo that comes after its trip is shown as soon as it is here", async () => {
  const mediaId = "slip-on-its-way";
  render(<SlipPhotos photos={{ id: "c", purpose: "receipt", mediaId, capturedAt: "", state: "staged" }} />);
  await page.getByRole("button", { name: "See original photos" }).click();
  await expect.element(page.getByText("This saved photo is unavailable.")).toBeVisible();
  const canvas = new OffscreenCanvas(300, 400);
  canvas.getContext("2d")!.fillRect(0, 0, 300, 400);
  await saveScanPhotos(mediaId, [await canvas.convertToBlob({ type: "image/jpeg" })]);
  announcePicture(mediaId);
  await expect.element(page.getByAltText("Original till-slip page 1")).toBeVisible();
});
