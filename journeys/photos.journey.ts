import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { bundleForPage } from "../scripts/bundle";
import { type RunningApp, startApp } from "./support/app";

const SRC = join(import.meta.dirname, "../src");

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test("a photo as phones take it becomes a picture that the kitchen keeps", async () => {
  const page = await app.open();
  await page.addScriptTag({ content: await bundleForPage(join(SRC, "storage/media/imagePreparation.ts"), "media") });
  const photo = await readFile(join(SRC, "testing/phone-photo.heic"), "base64");
  const prepared = await page.evaluate<[string, number, number]>(`(async () => {
    const bytes = Uint8Array.from(atob("${photo}"), (character) => character.charCodeAt(0));
    const dataUrl = await media.prepareIngredientPhoto(new File([bytes], "IMG_0001.HEIC"));
    const image = await media.loadImageElement(dataUrl);
    return [dataUrl.slice(0, 23), image.naturalWidth, image.naturalHeight];
  })()`);
  expect(prepared).toEqual(["data:image/jpeg;base64,", 300, 400]);
});
