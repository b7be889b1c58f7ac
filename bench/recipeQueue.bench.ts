/*
 * Bounds what the reading of recipes and the history of captures cost as they grow, drawing on
 * three pages. Two figures are ratios worked out by their page, one is a plain count, and the last
 * is compared by compareInBrowser.
 */
import { compareInBrowser, PLAIN_LIST_UNIT, runInBrowser } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "reading one recipe beside 1,000 finished ones",
    unit: "× reading it alone",
    atMost: 2,
    run: async () => (await runInBrowser("./recipeQueue.page.ts", ["measurePass"]))[0] as number,
  },
  {
    name: "the longest block while a reading of 12 pages starts",
    unit: "× that of one page",
    atMost: 6,
    run: async () => (await runInBrowser("./recipePhotos.page.ts", ["measureBlocks"]))[0] as number,
  },
  {
    name: "twenty scans of twelve pages, one after the other",
    unit: "still held in the end",
    atMost: 1,
    // The page stops waiting as soon as no more than one scan is held, which is the bound here.
    run: async () => (await runInBrowser("./recipePhotos.page.ts", ["measureHeldScans"]))[0] as number,
  },
  {
    name: "the open history of 1,000 captures while nothing happens for four seconds",
    unit: PLAIN_LIST_UNIT,
    atMost: 2,
    run: () => compareInBrowser("./scanHistory.page.tsx", "stayOpen"),
  },
];
