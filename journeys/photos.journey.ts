import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { bundleScript } from "../scripts/bundle";
import { type RunningApp, startApp } from "./support/app";

const SRC = join(import.meta.dirname, "../src");

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test("a photo as phones take it becomes a picture that the kitchen keeps", async () => {
  const page = await app.open();
  await page.addScriptTag({ content: await bundleScript(join(SRC, "storage/media/imagePreparation.ts"), "media") });
  const photo = await readFile(join(SRC, "testing/phone-photo.heic"), "base64");
  const prepared = await page.evaluate<[string, number, number]>(`(async () => {
    const bytes = Uint8Array.from(atob("${photo}"), (character) => character.charCodeAt(0));
    const dataUrl = await media.prepareIngredientPhoto(new File([bytes], "IMG_0001.HEIC"));
    const image = await media.loadImageElement(dataUrl);
    return [dataUrl.slice(0, 23), image.naturalWidth, image.naturalHeight];
  })()`);
  expect(prepared).toEqual(["data:image/jpeg;base64,", 300, 400]);
});

test("photos that an earlier version kept within their records lie in the vault after the next start", async () => {
  const page = await app.open();
  const soup = { id: "recipe-source:soup", kind: "recipe-source-media", recipeId: "soup", updatedAt: "2026-12-01" };
  const photo = "data:image/png;base64,c291cA==";
  await withRecords(page, `records.put(${JSON.stringify({ ...soup, imageDataUrls: [photo] })})`);
  await page.reload();
  const moved = { ...soup, mediaObjects: [expect.objectContaining({ mimeType: "image/png", byteLength: 4 })] };
  await expect.poll(() => withRecords(page, `records.get("${soup.id}")`)).toEqual(moved);
});

/** Makes one request of the media records as they lie in the page's database. */
function withRecords(page: Page, request: string): Promise<unknown> {
  return page.evaluate(`new Promise((resolve) => {
    const opening = indexedDB.open("provendi-ai-media", 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore("media", { keyPath: "id" });
    opening.onsuccess = () => {
      const records = opening.result.transaction("media", "readwrite").objectStore("media");
      const request = ${request};
      request.onsuccess = () => resolve(request.result);
      opening.result.close();
    };
  })`);
}
