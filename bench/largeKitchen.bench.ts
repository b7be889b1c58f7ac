import type { Page } from "playwright-core";
import { startApp } from "../journeys/support/app";
import { markFirst, USABLE } from "../journeys/support/start";
import { build } from "../scripts/build";
import { compareWithPlainList, PLAIN_LIST_UNIT } from "./browser";
import { openLargeKitchen } from "./largeKitchen";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "the longest task after a page with 2,000 recipes and 20,000 stock rows says that it takes input",
    unit: PLAIN_LIST_UNIT,
    atMost: 15,
    run: () => inLargeKitchen((page, url) => compareWithPlainList(page, () => start(page, url), "longestTask")),
  },
  {
    name: "the longest task of saving a food's amount there",
    unit: PLAIN_LIST_UNIT,
    atMost: 10,
    run: () =>
      inLargeKitchen(async (page, url) => {
        await start(page, url);
        await choose(page, "Pantry");
        await page.locator(".pv-ingredient-card").first().tap();
        return compareWithPlainList(
          page,
          async () => {
            for (const amount of ["300", "400", "500"]) {
              await page.getByRole("button", { name: "Edit", exact: true }).last().tap();
              await page.keyboard.type(amount);
              await during(page, "an amount", async () => {
                await page.keyboard.press("Enter");
                await page.getByRole("dialog", { name: "Edit Pantry Ingredient" }).waitFor({ state: "detached" });
              });
            }
          },
          "longestTask",
        );
      }),
  },
  {
    name: "the longest task of cooking a recipe to its end there",
    unit: PLAIN_LIST_UNIT,
    atMost: 10,
    run: () =>
      inLargeKitchen(async (page, url) => {
        await start(page, url);
        await choose(page, "Recipes");
        await page.getByRole("button", { name: /^Ready Now/ }).tap();
        const cook = async (at: number) => {
          await page.locator(".pv-recipe-card").nth(at).tap();
          await page.getByRole("dialog").getByRole("button", { name: "Cook", exact: true }).tap();
          const last = page.getByRole("button", { name: "Made This" });
          while (!(await last.isVisible())) await choose(page, "Next Step");
          await during(page, "made", () => last.tap());
          await during(page, "stock taken", async () => {
            await choose(page, "Confirm Deduction");
            await page.getByRole("dialog", { name: "Cooking Complete" }).waitFor();
          });
          await choose(page, "Close");
          await choose(page, "Recipes");
        };
        return compareWithPlainList(
          page,
          async () => {
            for (const at of [0, 1, 2]) await cook(at);
          },
          "longestTask",
        );
      }),
  },
  {
    name: "the first recipe opened after a start there",
    unit: "× a later one",
    atMost: 1.5,
    run: () =>
      inLargeKitchen(async (page, url) => {
        await start(page, url);
        await choose(page, "Recipes");
        // Those are read the most thoroughly.
        await page.getByRole("button", { name: /^Needs Review/ }).tap();
        const open = (at: number) => async () => {
          await during(page, "a recipe", () => page.locator(".pv-recipe-card").nth(at).tap());
          await page.getByRole("button", { name: "Close viewer" }).tap();
        };
        const first = await compareWithPlainList(page, open(0), "longestTask");
        const openLater = async () => {
          for (const at of [1, 2, 3]) await open(at)();
        };
        return first / (await compareWithPlainList(page, openLater, "longestTask"));
      }),
  },
  {
    name: "the longest task of a letter in a recipe's ingredient there",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    run: () =>
      inLargeKitchen(async (page, url) => {
        await start(page, url);
        await choose(page, "Recipes");
        await page.locator(".pv-recipe-card").first().tap();
        await page.getByRole("button", { name: "Edit", exact: true }).first().tap();
        await page
          .getByRole("textbox", { name: /^(Ingredient name|Find ingredient match)$/ })
          .first()
          .fill("");
        return compareWithPlainList(
          page,
          async () => {
            for (const letter of "flour") await during(page, "a letter", () => page.keyboard.type(letter));
          },
          "longestTask",
        );
      }),
  },
];

async function inLargeKitchen(measure: (page: Page, url: string) => Promise<number>): Promise<number> {
  await build();
  const app = await startApp();
  try {
    const context = await openLargeKitchen(app);
    await markFirst(context, USABLE);
    return await measure(await context.newPage(), app.url);
  } finally {
    await app.close();
  }
}

const SETTLED_MS = 4000;

/** From the first input that the page takes until nothing is left to read. */
async function start(page: Page, url: string): Promise<void> {
  await page.addInitScript(() => {
    new PerformanceObserver((list) => {
      if (list.getEntriesByName("first").length > 0) performance.mark("the start starts");
    }).observe({ type: "mark", buffered: true });
  });
  await page.goto(url);
  await page.locator(USABLE).waitFor();
  await page.waitForTimeout(SETTLED_MS);
  await page.evaluate(() => performance.mark("the start ends"));
}

const choose = (page: Page, screen: string) => page.getByRole("button", { name: screen, exact: true }).tap();

/** Marks a step as a span, with what follows from it. */
async function during(page: Page, name: string, step: () => Promise<unknown>): Promise<void> {
  await page.evaluate((span) => performance.mark(`${span} starts`), name);
  await step();
  await page.waitForTimeout(700);
  await page.evaluate((span) => performance.mark(`${span} ends`), name);
}
