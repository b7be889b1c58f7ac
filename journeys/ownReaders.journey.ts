import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { GEMINI_CODE, startGemini } from "../server/ai/accounts/testing";
import { USER_AI_ENDPOINT, USER_AI_HEADER, USER_AI_MARKER } from "../src/ai/accounts/accountRequests";
import { MINIMAX_RECIPE_MODEL_ID } from "../src/ai/reading/miniMax/miniMaxChecks";
import { type RunningApp, startApp } from "./support/app";
import { type ChatRequest, startOpenRouter } from "./support/openRouter";
import { drawPage, type PageColour, RECIPE_MODELS, readPages, readSteps } from "./support/recipeModel";

let gemini: Awaited<ReturnType<typeof startGemini>>;
let openRouter: Awaited<ReturnType<typeof startOpenRouter>>;
let app: RunningApp;
beforeAll(async () => {
  gemini = await startGemini();
  gemini.keys.add(GEMINI_CODE);
  openRouter = await startOpenRouter();
  // The MiniMax id is put on a copy of a known model, and that copy is the only model on offer
  // until a test swaps the list.
  const miniMax = { ...RECIPE_MODELS[0]!, id: MINIMAX_RECIPE_MODEL_ID };
  openRouter.models = [miniMax];
  app = await startApp({ geminiAddress: gemini.address, host: "localhost", browserArgs: openRouter.browserArgs });
});
afterAll(async () => {
  await app.close();
  await Promise.all([gemini.close(), openRouter.close()]);
});

/** What Gemini writes of the steps that it has found in the photos. */
let write: (steps: readonly string[]) => string;
/**
 * Wraps the steps in Markdown and small talk, which the app has to see through. Steps are numbered
 * from 1, so a blue and a red page give "1. Follow the blue page." and "2. Follow the red page."
 */
const writeMarkdown = (steps: readonly string[]) =>
  `Here's the recipe text from the photos:\n\n# Rainbow soup\n\n**Ingredients**\n* 3 onions\n* 1.5 litres stock\n\n**Method**\n${steps.map((step, at) => `${at + 1}. ${step}`).join("\n")}\n\nI hope this helps!`;

beforeEach(() => {
  gemini.readings.length = 0;
  write = writeMarkdown;
  gemini.answer = ({ contents }) => {
    // Turns the request's inline images back into data URLs in the order they were sent. Parts
    // without an image, such as the prompt, become empty lists and drop out.
    const photos = contents
      .flatMap(({ parts }) => parts)
      .flatMap(({ inlineData }) => (inlineData ? `data:${inlineData.mimeType};base64,${inlineData.data}` : []));
    const outcome: { text: string; after?: Promise<void> } = { text: "" };
    // The outcome is returned before the photos are read, and its text is filled in later on the
    // same object, so it counts only once "after" has resolved. write is looked up at that moment,
    // which lets a test replace it at any time before.
    outcome.after = readSteps(photos).then((steps) => {
      outcome.text = write(steps);
    });
    return outcome;
  };
});

/**
 * A dialog can lie over a screen that has a button of the same name, so the last match in the
 * document is taken.
 */
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last().tap();

async function openConnected(): Promise<Page & { scriptErrors: string[] }> {
  const page = await app.open("phone");
  const body = JSON.stringify({ action: "connect-api", provider: "gemini", key: GEMINI_CODE, allowApiUsage: true });
  const headers = { [USER_AI_HEADER]: USER_AI_MARKER, "Content-Type": "application/json" };
  const request = { method: "POST", headers, body };
  // Sent from within the page, so that the request carries the page's origin and cookies and the
  // account belongs to this browser context.
  await page.evaluate(([address, options]) => fetch(address, options), [USER_AI_ENDPOINT, request] as const);
  return page;
}

async function scan(page: Page, ...colours: readonly PageColour[]): Promise<void> {
  await press(page, "Recipes");
  await press(page, "Add Recipe");
  await press(page, "Photograph or upload recipe with AI");
  for (const [at, colour] of colours.entries()) {
    // The wait has to begin before the tap, or the chooser could open unnoticed and the wait would
    // time out.
    const chooser = page.waitForEvent("filechooser");
    await press(page, "From photo");
    await (await chooser).setFiles({ name: "page.jpg", mimeType: "image/jpeg", buffer: await drawPage(colour) });
    // The next photo waits for this one, which keeps the pages in the order given: for blue and
    // red, "Page 1 ready" comes before the red page is chosen.
    await page.getByText(`Page ${at + 1} ready`).waitFor();
  }
  await press(page, "Finish recipe");
}

async function rename(page: Page, title: string): Promise<void> {
  await press(page, "Edit");
  await page.getByLabel("Recipe name").fill(title);
  await press(page, "Save changes");
  // Until the dialog is gone, its buttons could be mistaken for those of the page beneath.
  await page.getByRole("dialog", { name: "Edit Recipe" }).waitFor({ state: "detached" });
}

test("Gemini reads two photographed pages; corrected and saved twice, they are one recipe", async () => {
  const page = await openConnected();
  await scan(page, "blue", "red");
  await page.getByText("Recipe ready. Check it, then choose Edit or Save.").waitFor();
  // The steps stand in the order in which the pages were photographed, which shows that both were
  // sent, and in that order.
  expect(await page.getByText(/^Follow the/).allInnerTexts()).toEqual([
    "Follow the blue page.",
    "Follow the red page.",
  ]);
  await rename(page, "Blue soup");
  await page.getByText("Changes kept. Check the recipe, then choose Save.").waitFor();
  await press(page, "Save");
  // The review has the same heading and an "Edit" of its own until then.
  await page.getByRole("button", { name: "Close viewer" }).waitFor();
  // This time the saved recipe is edited, where the first rename changed the unsaved review. If
  // saving added a recipe instead of replacing it, "Blue soup" would still be found below.
  await rename(page, "Purple soup");
  await press(page, "Close viewer");
  await page.getByText("Purple soup").first().waitFor();
  expect(await page.getByText("Blue soup").count()).toBe(0);
  // Both pages went out in a single request, and neither correction caused another.
  expect(gemini.readings).toHaveLength(1);
  expect(page.scriptErrors).toEqual([]);
});

test("whoever has gone on is told of a recipe that was read, and asked for what nobody could read", async () => {
  const page = await openConnected();
  let finish = () => {};
  // The executor runs at once, so finish already holds the resolver when it is called. Until then
  // Gemini's answer stays pending, which gives the user time to move to another screen.
  const after = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const text = "Rusks\n\nIngredients\n500 g flour\n[unreadable] g butter\n\nMethod\nMix it.\nBake it.";
  gemini.answer = () => ({ text, after });
  await scan(page, "blue");
  await press(page, "Return to Scan");
  await press(page, "Close dialog");
  await press(page, "Pantry");
  finish();
  const news = page.getByText("Rusks has been read.");
  await news.waitFor();
  // The news has to survive a reload, so it cannot live in the page's memory alone.
  await page.reload();
  await news.waitFor();
  await press(page, "Check recipe");
  await press(page, "Save");
  // The first Save leads to a question and not to a saved recipe, because "[unreadable] g butter"
  // has a unit but no amount. The 50 filled in below then appears as "50 gram".
  await page.getByText("The amount of Butter could not be read.").waitFor();
  await page.getByLabel("Quantity").fill("50");
  await press(page, "Save");
  await page
    .getByText(/^50 gram/)
    .first()
    .waitFor();
  await news.waitFor({ state: "detached" });
});

test("what is no recipe is kept until its text is one, and of two windows the later one is told", async () => {
  const page = await openConnected();
  // A title and an ingredient without headings or a method are not enough for a recipe.
  write = () => "Rainbow soup\n3 onions";
  await scan(page, "green");
  await page.getByText("No recipe was found in this text.").waitFor();
  const other = await page.context().newPage();
  await other.goto(app.url);
  await press(other, "Recipes");
  await press(other, "Add Recipe");
  await press(other, "Photograph or upload recipe with AI");
  await press(other, "Saved products and scan history");
  await press(other, "Open Recipe photograph");
  // Both windows open the editor on the same stored text before either applies its change. Page is
  // first to use its text, so the editor in the other window rests on text that has since been
  // replaced.
  for (const window of [page, other]) {
    await press(window, "Edit");
    await window.getByRole("textbox", { name: "Recipe text" }).fill("Soup\nIngredients\n3 onions\nMethod\nFry them.");
  }
  await press(page, "Use text");
  await page.getByText("Recipe ready.").waitFor();
  await press(other, "Use text");
  await other.getByText("The recipe text changed. Close Edit and check it again.").waitFor();
  await press(page, "Save");
  await page.getByText("Fry them.", { exact: true }).waitFor();
});

test("an account at its limit says when it reads again, and then does", async () => {
  const page = await openConnected();
  // The page's clock is replaced before the scan, so that the countdown is built on timers the
  // test can move.
  await page.clock.install();
  const read = gemini.answer;
  const retryInfo = { "@type": "type.googleapis.com/google.rpc.RetryInfo", retryDelay: "20s" };
  gemini.answer = () => ({ refusal: 429, status: "RESOURCE_EXHAUSTED", details: [retryInfo] });
  await scan(page, "white");
  await page.getByText(/Retry available in \d+ seconds?\./).waitFor();
  const retry = page.getByRole("button", { name: "Retry AI" });
  expect(await retry.isDisabled()).toBe(true);
  // The working answer is put back before the time is up, so the retry meets an account that reads
  // again. The 20,000 milliseconds below match the "20s" of the refusal.
  gemini.answer = read;
  await page.clock.fastForward(20_000);
  await retry.tap();
  await page.getByText("Follow the white page.", { exact: true }).waitFor();
});

test("MiniMax reads for nothing or not at all, and stops when its account is disconnected", async () => {
  const page = await app.open("phone", "?screen=account-connections&connection=openrouter");
  await press(page, "Connect OpenRouter");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await press(page, "Use for recipe photos");
  await page.getByText("Free recipe reading selected").waitFor();
  // Collects the image addresses of all messages in order; content without an image falls out as
  // an empty list.
  const photosOf = ({ messages }: ChatRequest) =>
    messages.flatMap(({ content }) => content.flatMap(({ image_url }) => image_url?.url ?? []));
  openRouter.answer = async (request) => write(await readSteps(photosOf(request)));
  await scan(page, "red", "blue");
  await page.getByText("Recipe ready.").waitFor();
  expect(await page.getByText(/^Follow the/).allInnerTexts()).toEqual([
    "Follow the red page.",
    "Follow the blue page.",
  ]);
  await press(page, "Save");
  await press(page, "Close viewer");

  // Prompt and completion still cost nothing, but a price for images alone must be enough to stop
  // the reading. The unchanged count of chat requests shows that it stopped before anything was
  // sent.
  openRouter.prices = { prompt: "0", completion: "0", image: "0.0001" };
  const chats = () => openRouter.requests.filter((request) => request.endsWith("/chat/completions")).length;
  const before = chats();
  await scan(page, "green");
  await page.getByText("No photo was sent.").waitFor();
  expect(chats()).toBe(before);

  openRouter.prices = { prompt: "0", completion: "0" };
  // This answer never comes, so the request stays open until the app itself gives it up.
  openRouter.answer = () => ({ after: new Promise(() => {}) });
  await press(page, "Retry AI");
  await expect.poll(() => openRouter.open).toBe(1);
  const other = await page.context().newPage();
  await other.goto(`${app.url}?screen=account-connections&connection=openrouter`);
  await other.getByText("Free recipe reading selected").waitFor();
  await other.getByText("Manage connection").tap();
  await press(other, "Disconnect OpenRouter");
  await press(other, "Disconnect");
  await page.getByText("Recipe reading was cancelled or timed out. Your photos are kept.").waitFor();
  // The open request must really end when the account is disconnected in the other window; a
  // message on the screen would not show that.
  await expect.poll(() => openRouter.open).toBe(0);
  await press(page, "See original recipe photograph");
});

test("photos in which Gemini finds no recipe are read by OpenRouter, once that is connected", async () => {
  const page = await openConnected();
  write = () => "I can't help with this photo.";
  await scan(page, "green");
  await page.getByText("No recipe was found in this text.").waitFor();
  const free = openRouter.models;
  openRouter.models = RECIPE_MODELS;
  openRouter.answer = readPages;
  const other = await page.context().newPage();
  await other.goto(`${app.url}?screen=account-connections&connection=openrouter`);
  await press(other, "Connect OpenRouter");
  await other.getByRole("link", { name: "Authorize" }).tap();
  await other.getByText("Your existing connection is ready to use.").waitFor();
  await press(page, "Retry AI");
  await page.getByRole("dialog", { name: "Save recipe" }).waitFor();
  // The list is shared by the whole run, so the usual models are put back.
  openRouter.models = free;
  // Still the one reading from the first attempt: the retry went to OpenRouter without asking
  // Gemini again.
  expect(gemini.readings).toHaveLength(1);
});
