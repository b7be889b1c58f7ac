import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import type { FrameworkRecipe } from "../src/recipes/recipeCards";
import { Recipes } from "../src/recipes/screen/testing";
import { recipeCard } from "../src/recipes/testing";
import { MobileAppShell } from "../src/shell/ui";
import styles from "../src/shell/ui/styles/kit.css?inline";
import { MASTER_RECIPE_BOOK_ID } from "../src/storage/keys";
import { createHousehold } from "./household";
import { median } from "./measure";
import { drawn, nextFrame, nextPaint } from "./spans";

// What a long list of recipes costs on the screen.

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

/** Each key in the search of 2,000 recipes, with the list that it leaves. */
export async function pressKeys(): Promise<void> {
  const { close } = open(createCards(2000));
  await nextPaint();
  for (let run = 0; run < 9; run += 1) {
    for (const text of ["s", "se", "sea", "se", "s", ""]) await type(text);
  }
  close();
}

/** Some keys in the search for ingredients and some ticks, beside 2,000 recipes. */
export async function chooseExclusions(): Promise<void> {
  const { close } = open(createCards(2000));
  const press = (name: string) =>
    [...document.querySelectorAll("button")].find(({ textContent }) => textContent?.trim() === name)?.click();
  press("Exclude");
  await nextPaint();
  for (let run = 0; run < 9; run += 1) {
    for (const text of ["s", "su", "sug", "su", "s", ""]) {
      await type(text, "[placeholder='Search ingredients']");
    }
    const ticks = [...document.querySelectorAll<HTMLInputElement>("input[type=checkbox]")].slice(0, 4);
    for (const [at, tick] of ticks.entries()) await drawn(`tick ${at}`, () => tick.click());
  }
  close();
}

/** All of 2,000 recipes pass by. */
export async function scrollThrough(): Promise<void> {
  const { close } = open(createCards(2000));
  for (;;) {
    const more = [...document.querySelectorAll("button")].find(({ textContent }) => textContent?.endsWith(" more"));
    if (!more) break;
    flushSync(() => more.click());
  }
  // Each press, as by a key, went to the first recipe that was new.
  window.scrollTo(0, 0);
  await nextPaint();
  performance.mark("scrolling starts");
  while (window.scrollY + window.innerHeight < document.documentElement.scrollHeight - 1) {
    window.scrollBy(0, 400);
    await nextFrame();
  }
  performance.mark("scrolling ends");
  // What closes the page isn't part of the last step.
  await nextPaint();
  close();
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

function type(text: string, selector = "input[type=search]"): Promise<void> {
  const field = document.querySelector<HTMLInputElement>(selector)!;
  return drawn(`typing ${text}`, () => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(field, text);
    field.dispatchEvent(new Event("input", { bubbles: true }));
  });
}
