import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import type { FrameworkRecipe } from "../src/recipes/recipeCards";
import { Recipes } from "../src/recipes/screen/testing";
import { recipeCard } from "../src/recipes/testing";
import { MobileAppShell } from "../src/shell/ui";
import styles from "../src/shell/ui/styles/kit.css?inline";
import { MASTER_RECIPE_BOOK_ID } from "../src/storage/keys";
import { createHousehold } from "./household";

// What a long list of recipes costs on the screen, in milliseconds.

/** From nothing to the first recipes of 2,000 in sight, as a multiple of the same for 200. */
export async function measureFirstPaint(): Promise<number> {
  const [few, many] = [createCards(200), createCards(2000)];
  const times = { few: [] as number[], many: [] as number[] };
  for (let run = 0; run < 15; run += 1) {
    times.few.push(await timeOpening(few));
    times.many.push(await timeOpening(many));
  }
  return median(times.many) / median(times.few);
}

/** From a key press in the search of 2,000 recipes to the list that it leaves: the slowest key of a word. */
export async function measureKeyPress(): Promise<number> {
  const { close } = open(createCards(2000));
  await nextPaint();
  const slowest: number[] = [];
  for (let run = 0; run < 9; run += 1) {
    const times: number[] = [];
    for (const text of ["s", "se", "sea", "se", "s", ""]) times.push(await timeTyping(text));
    slowest.push(Math.max(...times));
  }
  close();
  return median(slowest);
}

/** The slowest of some keys in the search for ingredients and some ticks, beside 2,000 recipes. */
export async function measureExclusions(): Promise<number> {
  const { close } = open(createCards(2000));
  const press = (name: string) =>
    [...document.querySelectorAll("button")].find(({ textContent }) => textContent?.trim() === name)?.click();
  press("Exclude");
  await nextPaint();
  const slowest: number[] = [];
  for (let run = 0; run < 9; run += 1) {
    const times: number[] = [];
    for (const text of ["s", "su", "sug", "su", "s", ""]) {
      times.push(await timeTyping(text, "[placeholder='Search ingredients']"));
    }
    for (const tick of [...document.querySelectorAll<HTMLInputElement>("input[type=checkbox]")].slice(0, 4)) {
      const start = performance.now();
      tick.click();
      await nextPaint();
      times.push(performance.now() - start);
    }
    slowest.push(Math.max(...times));
  }
  close();
  return median(slowest);
}

/** The longest frame while all of 2,000 recipes pass by. What other programs hold up differs from pass to pass. */
export async function measureScrolling(): Promise<number> {
  const { close } = open(createCards(2000));
  for (;;) {
    const more = [...document.querySelectorAll("button")].find(({ textContent }) => textContent?.endsWith(" more"));
    if (!more) break;
    flushSync(() => more.click());
  }
  await nextPaint();
  const longest = [await scrollThrough(), await scrollThrough(), await scrollThrough()];
  close();
  return Math.round(Math.min(...longest));
}

async function scrollThrough(): Promise<number> {
  window.scrollTo(0, 0);
  await nextPaint();
  let longest = 0;
  let before = await nextFrame();
  while (window.scrollY + window.innerHeight < document.documentElement.scrollHeight - 1) {
    window.scrollBy(0, 400);
    const now = await nextFrame();
    longest = Math.max(longest, now - before);
    before = now;
  }
  return longest;
}

function createCards(count: number): FrameworkRecipe[] {
  const placed = { recipeBookPlacements: [{ bookId: MASTER_RECIPE_BOOK_ID }] };
  return createHousehold()
    .recipes(count)
    .map((recipe) => recipeCard({ ...(recipe as object), ...placed }));
}

function open(cards: readonly FrameworkRecipe[]): { close: () => void } {
  document.head.replaceChildren(Object.assign(document.createElement("style"), { textContent: styles }));
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  flushSync(() =>
    root.render(
      <MobileAppShell>
        <Recipes frameworkRecipes={cards} />
      </MobileAppShell>,
    ),
  );
  return {
    close() {
      root.unmount();
      host.remove();
    },
  };
}

async function timeOpening(cards: readonly FrameworkRecipe[]): Promise<number> {
  await nextPaint();
  const start = performance.now();
  const { close } = open(cards);
  await nextPaint();
  const time = performance.now() - start;
  close();
  return time;
}

async function timeTyping(text: string, selector = "input[type=search]"): Promise<number> {
  const field = document.querySelector<HTMLInputElement>(selector)!;
  const start = performance.now();
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(field, text);
  field.dispatchEvent(new Event("input", { bubbles: true }));
  await nextPaint();
  return performance.now() - start;
}

/** Resolves once the browser has drawn what stands now. */
async function nextPaint(): Promise<void> {
  await nextFrame();
  await new Promise((resolve) => setTimeout(resolve));
}

function nextFrame(): Promise<number> {
  return new Promise(requestAnimationFrame);
}

function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
