import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { type Outcome, startOpenRouter } from "./support/openRouter";
import { RECIPE_MODELS, readRecipe } from "./support/recipeModel";

let openRouter: Awaited<ReturnType<typeof startOpenRouter>>;
let app: RunningApp;
beforeAll(async () => {
  openRouter = await startOpenRouter();
  openRouter.models = RECIPE_MODELS;
  app = await startApp({ host: "localhost", browserArgs: openRouter.browserArgs });
});
afterAll(async () => {
  await app.close();
  await openRouter.close();
});
beforeEach(() => {
  openRouter.answer = readRecipe;
});

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).tap();
const SOUP = `Onion soup
Ingredients
3 onions
8 ounces butter
a pinch of salt
Black pepper
1 tin chickpeas
Method
Fry the onions in the butter.
Simmer for 20 minutes.`;

async function openConnected(): Promise<Page & { scriptErrors: string[] }> {
  const page = await app.open("phone", "?screen=account-connections&connection=openrouter");
  await press(page, "Connect OpenRouter");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await page.getByText("Your existing connection is ready to use.").waitFor();
  return page;
}

async function openDocuments(page: Page): Promise<void> {
  await press(page, "Recipes");
  const upload = page.getByRole("button", { name: "Upload recipe document" });
  if (!(await upload.isVisible())) await press(page, "Add Recipe");
  await upload.tap();
}

async function upload(page: Page, text: string): Promise<void> {
  await openDocuments(page);
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Choose Document");
  await (await chooser).setFiles({ name: "soup.txt", mimeType: "text/plain", buffer: Buffer.from(text) });
}

test("a document is read while the user is elsewhere, asks what is unclear, and goes into its book", async () => {
  const page = await openConnected();
  let answer = () => {};
  const asked = new Promise<void>((resolve) => {
    answer = resolve;
  });
  openRouter.answer = (request) => ({ after: asked, content: readRecipe(request) });
  await upload(page, SOUP);
  await page.getByText("AI is reading the recipe. 0 of 3 readers finished.").waitFor();
  await press(page, "Pantry");
  answer();
  await openDocuments(page);
  await press(page, "Scan history");
  await page.getByText("Needs attention").waitFor();
  await press(page, "Open Onion soup");
  // What is printed without an amount needs none, and of the tin the catalogue knows what it holds.
  await page.getByText("1 tin chickpeas").waitFor();
  expect(Number(await page.getByLabel("Required ingredient amount").inputValue())).toBeGreaterThan(100);
  await page.getByLabel("No amount needed").check();
  expect(await page.getByLabel("Required ingredient amount").count()).toBe(0);
  await press(page, "Correct: Chickpeas");

  await page.getByLabel("Choose recipe book destination").selectOption("Create new Recipe Book");
  await page.getByLabel("Book name").fill("Soups");
  await press(page, "Save Recipe Book");
  await expect.poll(() => page.getByLabel("Choose recipe book destination").inputValue()).toMatch(/^recipe-book-/);
  await press(page, "Save");
  await page.getByText("Simmer for 20 minutes.").waitFor();
  await press(page, "Close viewer");
  await page.getByText("Soups", { exact: true }).waitFor();
  expect(page.scriptErrors).toEqual([]);
});

test("a refused key leads to the sign-in and back to the document, which then is read", async () => {
  const page = await openConnected();
  openRouter.keys.clear();
  await upload(page, SOUP.replace("1 tin chickpeas\n", ""));
  await page.getByText("OpenRouter is not connected. Reconnect to continue.").waitFor();
  await press(page, "Connect to AI");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await page.getByRole("dialog", { name: "Save recipe" }).waitFor();
  expect(await page.getByRole("heading", { name: "Onion soup" }).count()).toBe(2);
  expect(await page.getByRole("dialog").count()).toBe(1);
});

test("a busy service is waited for, and a discard from another window ends every request", async () => {
  const page = await openConnected();
  const busy: Outcome = { refusal: 429, retryAfterSeconds: 100 };
  openRouter.answer = () => busy;
  await upload(page, SOUP);
  await page.getByText(/Retry available in \d+ seconds/).waitFor();
  expect(await page.getByRole("button", { name: "Retry AI" }).isDisabled()).toBe(true);

  openRouter.answer = () => ({ after: new Promise(() => {}) });
  await upload(page, SOUP.replace("Onion", "Leek"));
  await expect.poll(() => openRouter.open).toBe(3);
  const other = await page.context().newPage();
  await other.goto(app.url);
  await openDocuments(other);
  await press(other, "Scan history");
  await press(other, "Open Leek soup");
  await other.getByRole("dialog", { name: "Recipe scan" }).getByRole("button", { name: "Close dialog" }).tap();
  await press(other, "Discard");
  await other.getByRole("button", { name: "Open Leek soup" }).waitFor({ state: "detached" });
  await page.getByText("This saved capture is no longer available.").waitFor();
  await expect.poll(() => openRouter.open).toBe(0);
});

test("an import that AI can't read is saved as it was written, once, while another window has it read", async () => {
  const page = await openConnected();
  openRouter.answer = () => ({ refusal: 402 });
  await upload(page, SOUP);
  await page.getByText("The AI account needs available credit.").waitFor();
  await press(page, "Review without AI");
  const title = page.getByLabel("Recipe title");
  await title.press("End");
  await page.keyboard.type(" of mine");

  openRouter.answer = readRecipe;
  const other = await page.context().newPage();
  await other.goto(app.url);
  await openDocuments(other);
  await press(other, "Scan history");
  await press(other, "Open Onion soup");
  await press(other, "Retry AI");
  await other.getByText("1 tin chickpeas").waitFor();

  await press(page, "Save Recipe");
  await page.getByRole("dialog").getByRole("button", { name: "Save Recipe" }).tap();
  await other.getByText("Onion soup of mine").first().waitFor();
  const titles = () =>
    page.evaluate(() =>
      JSON.parse(localStorage.getItem("provendi-ai.recipes") ?? "[]").map((recipe: { title: string }) => recipe.title),
    );
  expect(await titles()).toEqual(["Onion soup of mine"]);
  expect(page.scriptErrors).toEqual([]);
});
