import type { BrowserContext } from "playwright-core";
import { type RunningApp, startApp } from "../journeys/support/app";
import { markFirst, measureFetched, openUntilFirst, startHousehold, USABLE } from "../journeys/support/start";
import { build } from "../scripts/build";
import { STORAGE_KEYS } from "../src/storage/keys";
import { writeStoredValue } from "../src/storage/storedValues";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { createHousehold } from "./household";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "style that the first visit fetches before the page takes input",
    unit: "KB compressed",
    atMost: 40,
    run: () => withApp(async (app) => measureFetched(await app.newHousehold(), app.url, ".css")),
  },
  {
    name: "the start of a device in a household",
    unit: "× the start of one alone",
    atMost: 1.5,
    run: () =>
      withApp(async (app) => {
        const first = await app.newHousehold();
        await startHousehold(first, app.url);
        // Both begin with a fresh browser: one that has been here before has the app's files.
        const linked = await app.newHousehold("phone", { storageState: await first.storageState() });
        return compareStarts(app, [linked, await app.newHousehold()]);
      }),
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
      times[at]!.push(await openUntilFirst(page, url));
      await page.close();
    }
  }
  return times.map((own) => own.sort((a, b) => a - b)[4]!);
}
