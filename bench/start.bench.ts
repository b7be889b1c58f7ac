import type { BrowserContext } from "playwright-core";
import { type RunningApp, startApp } from "../journeys/support/app";
import { build } from "../scripts/build";
import { STORAGE_KEYS } from "../src/storage/keys";
import { writeStoredValue } from "../src/storage/storedValues";
import { installDeviceStore } from "../src/testing/deviceStore";
import { createHousehold } from "./household";
import type { Measurement } from "./measure";

const USABLE = '[data-provendi-hydrated="true"]';

export const measurements: Measurement[] = [
  {
    name: "script that the first visit fetches before the page takes input",
    unit: "KB compressed",
    atMost: 140,
    run: () => withApp((app) => measureFetched(app, "Script")),
  },
  {
    name: "style that it fetches",
    unit: "KB compressed",
    atMost: 40,
    run: () => withApp((app) => measureFetched(app, "Stylesheet")),
  },
  {
    name: "the start with 2,000 recipes",
    unit: "× the start with 20",
    atMost: 1.5,
    run: () => withApp(async (app) => (await measureStart(app, 2000)) / (await measureStart(app, 20))),
  },
];

async function withApp<Result>(measure: (app: RunningApp) => Promise<Result>): Promise<Result> {
  await build();
  const app = await startApp();
  try {
    return await measure(app);
  } finally {
    await app.close();
  }
}

async function measureFetched(app: RunningApp, type: "Script" | "Stylesheet"): Promise<number> {
  const page = await (await app.newHousehold()).newPage();
  const network = await page.context().newCDPSession(page);
  const wanted = new Set<string>();
  let bytes = 0;
  network.on("Network.responseReceived", (event) => event.type === type && wanted.add(event.requestId));
  network.on("Network.loadingFinished", ({ requestId, encodedDataLength }) => {
    if (wanted.has(requestId)) bytes += encodedDataLength;
  });
  await network.send("Network.enable");
  await page.goto(app.url);
  await page.waitForSelector(USABLE);
  if (bytes === 0) throw new Error(`No ${type} was fetched.`);
  return bytes / 1000;
}

/** The median time from opening the page to its first input, in milliseconds. */
async function measureStart(app: RunningApp, recipes: number): Promise<number> {
  const context = await openHousehold(app, recipes);
  const times: number[] = [];
  for (let run = 0; run < 9; run += 1) {
    const page = await context.newPage();
    await page.goto(app.url, { waitUntil: "commit" });
    await page.waitForSelector(USABLE);
    times.push(await page.evaluate(() => performance.now()));
    await page.close();
  }
  return times.sort((a, b) => a - b)[4] ?? 0;
}

function openHousehold(app: RunningApp, recipes: number): Promise<BrowserContext> {
  const store = installDeviceStore();
  writeStoredValue(STORAGE_KEYS.recipes, createHousehold().recipes(recipes));
  const localStorage = Array.from({ length: store.length }, (_, index) => {
    const name = store.key(index) ?? "";
    return { name, value: store.getItem(name) ?? "" };
  });
  const origins = [{ origin: new URL(app.url).origin, localStorage }];
  return app.newHousehold("phone", { storageState: { cookies: [], origins } });
}
