import type { BrowserContext, Page } from "playwright-core";
import { type RunningApp, startApp } from "../journeys/support/app";
import { build } from "../scripts/build";
import { STORAGE_KEYS } from "../src/storage/keys";
import { writeStoredValue } from "../src/storage/storedValues";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { createHousehold } from "./household";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "script that the first visit fetches before the page takes input",
    unit: "KB compressed",
    atMost: 140,
    run: () => withApp((app) => measureFetched(app, ".js")),
  },
  {
    name: "style that it fetches",
    unit: "KB compressed",
    atMost: 40,
    run: () => withApp((app) => measureFetched(app, ".css")),
  },
  {
    name: "the start with 2,000 recipes",
    unit: "× the start with 20",
    atMost: 1.5,
    run: () => withApp(async (app) => compareStarts(app, [await openLibrary(app, 2000), await openLibrary(app, 20)])),
  },
  {
    name: "the start with 2,000 recipes",
    unit: "× the start without their second copy",
    atMost: 1.25,
    run: () =>
      withApp(async (app) => {
        const bare = await openLibrary(app, 2000);
        await bare.addInitScript(() => Object.defineProperty(window, "indexedDB", { value: undefined }));
        return compareStarts(app, [await openLibrary(app, 2000), bare]);
      }),
  },
  {
    name: "a full kitchen says what can be cooked tonight",
    unit: "× the time until it takes input",
    atMost: 6,
    run: () =>
      withApp(async (app) => {
        const kitchens = [await app.openHousehold("phone", fillKitchen), await app.openHousehold("phone", fillKitchen)];
        const [card, usable] = await measureUntil(kitchens, app.url, [CARD, USABLE]);
        return card! / usable!;
      }),
  },
];

const USABLE = '[data-provendi-hydrated="true"]';
const CARD = ".pv-recipe-card";

async function withApp<Result>(measure: (app: RunningApp) => Promise<Result>): Promise<Result> {
  await build();
  const app = await startApp();
  try {
    return await measure(app);
  } finally {
    await app.close();
  }
}

async function measureFetched(app: RunningApp, extension: string): Promise<number> {
  const context = await app.newHousehold();
  await markFirst(context, USABLE);
  const page = await context.newPage();
  const usableAt = await open(page, app.url);
  const bytes = await page.evaluate(
    ([usable, ending]) =>
      (performance.getEntriesByType("resource") as PerformanceResourceTiming[])
        .filter(({ name, startTime }) => name.endsWith(ending) && startTime < usable)
        .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0),
    [usableAt, extension] as const,
  );
  if (bytes === 0) throw new Error(`The page fetched no ${extension} file.`);
  return bytes / 1000;
}

function openLibrary(app: RunningApp, recipes: number): Promise<BrowserContext> {
  return app.openHousehold("phone", () => writeStoredValue(STORAGE_KEYS.recipes, createHousehold().recipes(recipes)));
}

/** The time from opening the page to its first input, as a multiple of that of another household. */
async function compareStarts(app: RunningApp, households: [BrowserContext, BrowserContext]): Promise<number> {
  const [time, other] = await measureUntil(households, app.url, [USABLE, USABLE]);
  return time! / other!;
}

/**
 * The median time of each household from opening the page until it has its element, in milliseconds. They take
 * turns, so that other work on the machine slows all of them.
 */
async function measureUntil(
  households: readonly BrowserContext[],
  url: string,
  selectors: readonly string[],
): Promise<number[]> {
  const times = households.map((): number[] => []);
  for (const [at, household] of households.entries()) await markFirst(household, selectors[at]!);
  for (let run = 0; run < 9; run += 1) {
    for (const [at, household] of households.entries()) {
      const page = await household.newPage();
      times[at]!.push(await open(page, url));
      await page.close();
    }
  }
  return times.map((own) => own.sort((a, b) => a - b)[4]!);
}

/** Has every page note when it first has such an element. Asked from outside, it would answer only when it is idle. */
async function markFirst(context: BrowserContext, selector: string): Promise<void> {
  await context.addInitScript((wanted) => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector(wanted)) return;
      performance.mark("first");
      observer.disconnect();
    }).observe(document, { attributes: true, childList: true, subtree: true });
  }, selector);
}

async function open(page: Page, url: string): Promise<number> {
  await page.goto(url);
  const mark = await page.waitForFunction(() => performance.getEntriesByName("first")[0]?.startTime);
  return (await mark.jsonValue()) ?? Number.NaN;
}
