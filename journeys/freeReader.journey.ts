/*
 * Connects the app to OpenRouter and reads recipe photos through a free model, with a server from
 * the support code giving the answers. The test sets that server's prices and answer before each
 * reading, and counts the chat requests it has received to tell whether a photo left the app. The
 * steps build on one another: the connection made first serves three readings, of which one is
 * refused, one succeeds and one is cut off.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { startOpenRouter } from "./support/openRouter";
import { drawPage, RECIPE_MODELS, readSteps } from "./support/recipeModel";

let openRouter: Awaited<ReturnType<typeof startOpenRouter>>;
let app: RunningApp;
beforeAll(async () => {
  // The server has to run before the app starts, because the app's browser is launched with
  // arguments that come from it.
  openRouter = await startOpenRouter();
  openRouter.models = [{ ...RECIPE_MODELS[0]!, id: "minimax/minimax-m3.1-flash:free" }];
  app = await startApp({ host: "localhost", browserArgs: openRouter.browserArgs });
});
afterAll(async () => {
  await app.close();
  await openRouter.close();
});

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).tap();

/** Photos that reach the app as an import, as other programs hand them over. */
async function openPhotos(page: Page): Promise<void> {
  const photo = `data:image/jpeg;base64,${(await drawPage("green")).toString("base64")}`;
  // The import is posted from inside the page, so it belongs to the page's own session; the id in
  // the answer then leads to the review screen.
  const id = await page.evaluate(async (imageDataUrl) => {
    const body = JSON.stringify({ sourceType: "book-photo", title: "Soup", imageDataUrl });
    const headers = { "Content-Type": "application/json" };
    const response = await fetch("/api/import/recipe-source", { method: "POST", headers, body });
    return (await response.json()).recipeId as string;
  }, photo);
  await page.goto(`${app.url}?screen=import-review&importRecipeId=${id}`);
  await page.getByRole("heading", { name: "Read your recipe" }).waitFor();
}

test("MiniMax reads photos for nothing: with any price none leaves, and a disconnect ends the reading", async () => {
  const page = await app.open("phone", "?screen=account-connections&connection=openrouter");
  await press(page, "Connect OpenRouter");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await press(page, "Use for recipe photos");
  await page.getByRole("button", { name: "Use usual recipe reader" }).waitFor();
  // Counts chat requests only. Others, such as those for models or prices, may come in without
  // changing the number.
  const sent = () => openRouter.requests.filter((request) => request.startsWith("POST /api/v1/chat")).length;

  await openPhotos(page);
  // Text costs nothing here but an image does, and that alone has to stop the reading: the count
  // stays at 0.
  openRouter.prices = { prompt: "0", completion: "0", image: "0.0001" };
  await press(page, "Read recipe");
  await page.getByText("Free recipe reading could not be verified. No photo was sent.").waitFor();
  expect(sent()).toBe(0);

  openRouter.prices = { prompt: "0", completion: "0" };
  // The answer is made from the images that were sent, and parts without an image are dropped.
  // "Follow the green page." can therefore appear only if the green photo arrived.
  openRouter.answer = async ({ messages }) => {
    const steps = await readSteps(messages[0]!.content.flatMap(({ image_url }) => image_url?.url ?? []));
    return ["Green soup", "Ingredients", "3 onions", "Method", ...steps].join("\n");
  };
  await press(page, "Retry AI");
  await page.getByText("Follow the green page.").first().waitFor();
  expect(sent()).toBe(1);

  await openPhotos(page);
  // This promise never settles, so the reading stays open until the app itself ends it.
  openRouter.answer = () => ({ after: new Promise(() => {}) });
  await press(page, "Read recipe");
  // Makes sure that the request is under way before the connection is taken away; otherwise there
  // might be nothing to cut off.
  await expect.poll(() => openRouter.open).toBe(1);
  // A second page in the same context shares its storage and cookies, so the disconnect is made in
  // one window while the other is reading.
  const other = await page.context().newPage();
  await other.goto(`${app.url}?screen=account-connections&connection=openrouter`);
  // What stands above it has grown by then.
  await other.getByText("Free recipe reading only.").waitFor();
  await other.getByText("Manage connection").tap();
  await press(other, "Disconnect OpenRouter");
  await press(other, "Disconnect");
  await expect.poll(() => openRouter.open).toBe(0);
  await page.getByText("Recipe reading was cancelled or timed out. Your photos are kept.").waitFor();
  // One request for the successful reading and one for the interrupted one: the disconnect must
  // not lead to another attempt.
  expect(sent()).toBe(2);
  expect(page.scriptErrors).toEqual([]);
});
