/*
 * Measures whether stocking a kitchen is quick enough by adding up estimated human effort, and
 * checks that packages can be stocked without a network. The measured run goes through a list of
 * words for each way of working, keyboard or thumb. Each step both acts on the page and returns
 * the seconds a person would need, so the sum does not depend on how fast the machine is. Between
 * steps the run waits for the right element to have the focus, because typing goes wherever the
 * focus is.
 */
import type { Locator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, onTestFinished, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";
import { buildOf, isServedBy } from "./support/workers";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

/** A kitchen as people would tell it, with what each word is to find. */
const KITCHEN: readonly (readonly [typed: string, found: string, amount: number])[] = [
  ["flour", "All-Purpose Flour", 1000],
  ["sugar", "White Sugar", 500],
  ["salt", "Salt", 500],
  ["rice", "Rice", 2000],
  ["pasta", "Pasta", 500],
  ["eggs", "Egg", 12],
  ["milk", "Milk", 2000],
  ["butter", "Butter", 250],
  ["oil", "Sunflower Oil", 750],
  ["onions", "Onion", 1000],
  ["potatoes", "Potato", 2500],
  ["tomatoes", "Tomato", 600],
  ["garlic", "Garlic", 80],
  ["carrots", "Carrot", 700],
  ["bread", "Bread", 700],
  ["cheddar", "Cheddar", 400],
  ["mince", "Beef Mince", 500],
  ["coffee", "Filter Coffee", 250],
  ["honey", "Honey", 300],
  ["apples", "Apple", 900],
  ["bananas", "Banana", 600],
  ["oats", "Oats", 1000],
  ["lemons", "Lemon", 200],
  ["bacon", "Bacon", 200],
  ["mayo", "Mayonnaise", 400],
];

/** Seconds that people need for a letter or digit, for a tap on the right place, and for a thought. */
const EFFORT = { key: 0.28, tap: 1.2, thought: 1.35 };
/**
 * For 25 ingredients this leaves 12 seconds each on average.
 */
const FIVE_MINUTES = 300;

/** Carries out a step and gives the seconds that people need for it. */
type Step = (page: Page) => Promise<number>;

/**
 * Each key costs the same, so ArrowDown and Enter together count as 0.56 seconds.
 */
const press =
  (...keys: string[]): Step =>
  async (page) => {
    for (const key of keys) await page.keyboard.press(key);
    return keys.length * EFFORT.key;
  };

const tap =
  (find: (page: Page) => Locator): Step =>
  async (page) => {
    await find(page).tap();
    return EFFORT.tap;
  };

const type = async (page: Page, text: string) => {
  await page.keyboard.type(text);
  return text.length * EFFORT.key;
};

/**
 * Both ways go through the same four steps and differ only in how they carry them out, which lets
 * one test body serve both.
 */
const HANDS = [
  {
    hand: "the keyboard",
    device: "desktop",
    takeFirst: press("ArrowDown", "Enter"),
    edit: press("Enter"),
    save: press("Enter"),
    close: press("Escape"),
  },
  {
    hand: "one thumb",
    device: "phone",
    takeFirst: tap((page) => page.getByRole("option").first()),
    edit: tap((page) => page.getByRole("button", { name: "Edit" }).last()),
    save: tap((page) => page.getByRole("button", { name: "Save" })),
    close: tap((page) => page.getByRole("button", { name: "Close viewer" })),
  },
] as const;

/**
 * The name must match exactly, so a card that merely contains the word in a longer name is not
 * taken.
 */
const card = (page: Page, name: string) =>
  page.locator(".pv-ingredient-card", { has: page.getByText(name, { exact: true }) });
/**
 * Keys go to the focused element, and the app moves the focus some time after a step. Typing
 * earlier would lose letters or send them to the wrong field.
 */
const isFocused = (page: Page, selector: string) =>
  page.waitForFunction((wanted) => document.activeElement?.matches(wanted), selector);

test.concurrent.each(HANDS)("a new household stocks 25 ingredients with $hand in under five minutes", async (hand) => {
  const page = await app.open(hand.device);
  await page.getByRole("button", { name: "Pantry" }).click();
  await page.getByRole("combobox", { name: "Search" }).click();
  let seconds = 0;
  for (const [typed, found, amount] of KITCHEN) {
    // Two thoughts come to 2.7 seconds. "flour" with 1000 then takes 6.62 seconds by keyboard: 1.4
    // for the word, 0.56 to take it, 0.28 to edit, 1.12 for the amount and 0.28 each to save and
    // close. By thumb the same comes to 10.02 seconds.
    seconds += 2 * EFFORT.thought;
    seconds += await type(page, typed);
    seconds += await hand.takeFirst(page);
    // The first suggestion has to be the ingredient that the list expects for this word; otherwise
    // the wait fails here.
    await page.getByRole("dialog", { name: found, exact: true }).waitFor();
    await isFocused(page, ".pv-viewer-footer button");
    seconds += await hand.edit(page);
    await isFocused(page, "input[role=spinbutton]");
    seconds += await type(page, String(amount));
    seconds += await hand.save(page);
    await page.getByRole("dialog", { name: "Edit Pantry Ingredient" }).waitFor({ state: "detached" });
    seconds += await hand.close(page);
    // Closing the viewer must return the focus to the search field. The next word is typed without
    // another tap, and none is counted for it.
    await isFocused(page, "input[type=search]");
  }
  expect(seconds).toBeLessThan(FIVE_MINUTES);

  await page.reload();
  await page.getByRole("button", { name: "Pantry", exact: true }).click();
  await card(page, "White Sugar").waitFor();
  const cards = page.locator(".pv-ingredient-card");
  // count() does not wait, so the last expected card is awaited first. The exact count then shows
  // that there are no extra cards.
  await cards.nth(KITCHEN.length - 1).waitFor();
  expect(await cards.count()).toBe(KITCHEN.length);
  expect(await card(page, "Potato").innerText()).toContain("2.5 kg");
  expect(page.scriptErrors).toEqual([]);
});

test("packages are counted in and put into a freezer of their own, without a network", async () => {
  const installed = await startApp();
  // Registered at once, so that this test's own app is closed even if a later step fails.
  onTestFinished(() => installed.close());
  const page = await installed.open("phone");
  // The worker must already serve the page, since from the next line on no file can be fetched.
  await isServedBy(page, await buildOf(page));
  await page.context().setOffline(true);
  const manager = page.getByRole("dialog", { name: "Kitchen Manager" });
  // Within this test the name stands for a tap inside the dialog at once. It hides the step
  // builder of the same name and counts no seconds.
  const press = (name: string) => manager.getByRole("button", { name, exact: true }).tap();

  await page.getByRole("button", { name: "Kitchen Manager" }).tap();
  await manager.getByRole("searchbox").fill("frozen peas");
  await press("Frozen Peas");
  await manager.getByRole("spinbutton").first().fill("2");
  await press("Save");
  // Read before the viewer is closed, as the message goes with it. At the end it must contain the
  // very amount that the card in the new pantry shows.
  const message = await manager.getByText(/^Frozen Peas: added/).innerText();
  await press("Close viewer");

  await page.getByRole("button", { name: "Pantry", exact: true }).tap();
  await page.getByRole("button", { name: "New Pantry" }).tap();
  await press("Frozen Peas");
  await manager.getByLabel("New pantry name").fill("Freezer");
  await press("Create Pantry");
  await manager.getByText("Freezer created with 1 selected ingredient").waitFor();
  await press("Close viewer");
  await page.getByRole("button", { name: "Freezer", exact: true }).tap();
  await page.getByRole("button", { name: /^Freezer: Viewing/ }).waitFor();
  expect(message).toContain(await card(page, "Frozen Peas").locator(".pv-visual-card-meta").innerText());
  expect(page.scriptErrors).toEqual([]);
});
