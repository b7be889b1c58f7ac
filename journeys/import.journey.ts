import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp, WEB_ADDRESS } from "./support/app";

const RECIPE = {
  "@type": "Recipe",
  name: "Baked herb falafel",
  recipeYield: "4 servings",
  recipeIngredient: ["400 g cooked chickpeas", "1 red onion", "4 tbsp plain flour"],
  recipeInstructions: [
    {
      "@type": "HowToSection",
      name: "Mix",
      itemListElement: [{ text: "Blend the chickpeas." }, { text: "Add flour." }],
    },
    { text: "Bake for 25 minutes." },
  ],
};

let app: RunningApp;
let site: Server;
let web: string;

beforeAll(async () => {
  site = createServer(({ url }, response) => {
    if (url === "/gone") response.writeHead(404).end();
    else
      response.end(url === "/falafel" ? `<script type="application/ld+json">${JSON.stringify(RECIPE)}</script>` : "");
  });
  await new Promise<void>((resolve) => site.listen(0, WEB_ADDRESS, resolve));
  web = `http://${WEB_ADDRESS}:${(site.address() as AddressInfo).port}`;
  app = await startApp();
});
afterAll(async () => {
  await app.close();
  site.close();
});

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const title = (page: Page) => page.getByLabel("Recipe title");

test("a recipe comes from its link through the review into two books", async () => {
  const page = await app.open("phone");
  await button(page, "Recipes").tap();
  await button(page, "Add Recipe").tap();
  await button(page, "Import recipe URL").tap();
  const link = page.getByLabel("Recipe page link");
  await link.fill(`${web}/gone`);
  await button(page, "Import").tap();
  await page.getByText("There is no page at this link").waitFor();
  expect(await link.inputValue()).toBe(`${web}/gone`);
  await button(page, "Cancel").tap();
  await button(page, "Import recipe URL").tap();
  await link.fill(`${web}/falafel`);
  await link.press("Enter");
  await title(page).waitFor();

  // Neither a reload nor another start of the server loses what waits for its review.
  await app.restartServer();
  await page.reload();
  expect(await title(page).inputValue()).toBe(RECIPE.name);

  const row = page.getByRole("listitem").filter({ hasText: "Red Onion" });
  await row.locator("summary").tap();
  await row.getByLabel("Qty").fill("2");
  const method = page.getByRole("textbox", { name: "Cooking Method / Instructions" });
  await method.fill(`${await method.inputValue()}\nServe with yoghurt. `);
  await button(page, "Cancel").tap();
  await button(page, "Keep reviewing").tap();
  expect(await page.getByLabel("Section that starts at step 1").inputValue()).toBe("Mix");

  await button(page, "Save Recipe").tap();
  await page.getByLabel("Master Recipe Book", { exact: true }).check();
  await page.getByText("Save in: Imported Recipes, Master Recipe Book").waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Save Recipe" }).tap();
  await page.getByText("Your first recipe is saved").waitFor();
  await button(page, "View my recipe").tap();
  await page.getByText("Serve with yoghurt.").waitFor();
  expect(page.scriptErrors).toEqual([]);
});

test("a shared page asks where it belongs, and a share without a link says what is missing", async () => {
  const page = await app.open(
    "phone",
    `?sharedCapture=1&title=Falafel&text=${encodeURIComponent(`See ${web}/falafel.`)}`,
  );
  await page.getByText("What are you saving?").waitFor();
  await button(page, "Import recipe").tap();
  await title(page).waitFor();
  const other = await app.open("phone", "?sharedCapture=1&title=Falafel");
  await button(other, "Import recipe").tap();
  await other.getByText("could not find a web link in this share").waitFor();
  await button(other, "Close dialog").tap();
  expect(new URL(other.url()).search).toBe("");
});
