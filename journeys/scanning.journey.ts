import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { startOpenRouter } from "./support/openRouter";
import { drawPage, type PageColour, RECIPE_MODELS, readPages } from "./support/recipeModel";

let openRouter: Awaited<ReturnType<typeof startOpenRouter>>;
let app: RunningApp;
beforeAll(async () => {
  openRouter = await startOpenRouter();
  openRouter.models = RECIPE_MODELS;
  openRouter.answer = readPages;
  const camera = "--use-fake-device-for-media-stream=device-count=2";
  app = await startApp({ browserArgs: [...openRouter.browserArgs, camera] });
});
afterAll(async () => {
  await app.close();
  await openRouter.close();
});

const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole("button", { name, exact: typeof name === "string" })
    .last()
    .tap();

async function openScan(page: Page): Promise<void> {
  await press(page, "Recipes");
  await press(page, "Add Recipe");
  await press(page, "Photograph or upload recipe with AI");
}

async function choose(page: Page, button: string, file: string | PageColour): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await press(page, button);
  const isPath = file.includes("/");
  const photo = isPath
    ? file
    : { name: "page.jpg", mimeType: "image/jpeg", buffer: await drawPage(file as PageColour) };
  await (await chooser).setFiles(photo);
}

test("two photographed pages and a chosen one are read in their order, without an account until there is one", async () => {
  const page = await app.open("phone");
  await openScan(page);
  await press(page, "Capture recipe page");
  await press(page, "Start camera");
  await page.getByText("Camera access was not allowed.").waitFor();
  await page.context().grantPermissions(["camera"]);
  await press(page, "Start camera");
  await press(page, "Capture photo");
  await page.getByText("Page 1 ready").waitFor();
  await choose(page, "From photo", "red");
  await page.getByText("Page 2 ready").waitFor();
  await choose(page, "From photo", "red");
  await page.getByText("Page 3 ready").waitFor();
  await choose(page, "Replace page 3 photo", join(import.meta.dirname, "../src/testing/phone-photo.heic"));
  await press(page, "Photos in this scan (3)");
  await press(page, "Remove page 1");
  await press(page, "Close dialog");
  await choose(page, "From photo", "blue");
  await page.getByText("Page 3 ready").waitFor();
  await press(page, "Finish recipe");

  // The photos are kept until somebody can read them.
  await page.getByText("No AI account is connected yet. Your photos are saved.").waitFor();
  await press(page, "Connect to AI");
  await page.getByRole("link", { name: "Authorize" }).waitFor();
  await page.goBack();
  await press(page, "Connect to AI");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await press(page, "Save");
  await page.getByText("Follow the red page.").waitFor();
  const steps = await page.getByText(/^Follow the/).allInnerTexts();
  expect(steps).toHaveLength(3);
  expect(steps.at(-1)).toBe("Follow the blue page.");
  await press(page, "See original photo");
  expect(page.scriptErrors).toEqual([]);
});

test("the pages of an unfinished scan outlive their window, and no other window touches them", async () => {
  const page = await app.open("phone");
  page.on("dialog", (dialog) => dialog.accept());
  await openScan(page);
  await choose(page, "From photo", "green");
  await page.getByText("Page 1 ready").waitFor();
  await choose(page, "From photo", "blue");
  await page.getByText("Page 2 ready").waitFor();
  const other = await page.context().newPage();
  await other.goto(app.url);
  await openScan(other);
  await other.getByText("Photograph the first recipe page").waitFor();

  await page.reload();
  await openScan(page);
  await page.getByText("Page 2 ready").waitFor();
  await press(page, "Close dialog");
  await press(page, "Yes");
  await page.reload();
  await openScan(page);
  await page.getByText("Photograph the first recipe page").waitFor();
});

test("the camera of this device is chosen once, and says when it is gone", async () => {
  const page = await app.open("phone");
  const openSetup = async () => {
    await press(page, "Open menu");
    await press(page, "Camera setup");
  };
  const video = page.getByLabel("Camera preview");
  const isLive = () => video.evaluate((preview: HTMLVideoElement) => preview.srcObject !== null);
  await page.context().grantPermissions(["camera"]);
  await openSetup();
  expect(await isLive()).toBe(false);
  await press(page, "Start camera");
  await press(page, "Test photo");
  await page.getByText("Camera capture works.").waitFor();
  const camera = page.getByRole("combobox", { name: "Camera" });
  await camera.selectOption({ index: 2 });
  const chosen = await camera.inputValue();
  await press(page, "Save camera");
  await page.getByRole("dialog", { name: "Camera setup" }).waitFor({ state: "detached" });
  await page.reload();
  await openSetup();
  // The browser names its cameras a moment later.
  await expect.poll(() => camera.inputValue()).toBe(chosen);
  await press(page, "Start camera");
  await page.getByRole("button", { name: "Stop camera" }).waitFor();
  await page.context().clearPermissions();
  await page.getByText("The camera disconnected.").waitFor();
});
