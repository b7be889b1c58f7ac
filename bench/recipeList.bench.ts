/*
 * Bounds what 2,000 recipes cost on the screen: at first sight, at a key or a tick, and while
 * scrolling. The first figure is a ratio that the page works out itself; the others come from
 * compareInBrowser and are counted in PLAIN_LIST_UNIT.
 */
import { compareInBrowser, PLAIN_LIST_UNIT, runInBrowser } from "./browser";
import type { Measurement } from "./measure";

const PAGE = "recipeList.page.tsx";

export const measurements: Measurement[] = [
  {
    name: "the first recipes of 2,000 in sight",
    unit: "× the same for 200",
    atMost: 2,
    run: async () => (await runInBrowser(PAGE, ["measureFirstPaint"]))[0] as number,
  },
  {
    name: "a key press in the search of 2,000 recipes, until the list is painted",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    run: () => compareInBrowser(PAGE, "pressKeys"),
  },
  {
    name: "a key press or a tick among all ingredients that can be excluded, until the list is painted",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    run: () => compareInBrowser(PAGE, "chooseExclusions"),
  },
  {
    name: "the longest task while 2,000 recipes are scrolled through",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    // Scrolling is judged by its longest task; the two comparisons above name no figure of their
    // own.
    run: () => compareInBrowser(PAGE, "scrollThrough", "longestTask"),
  },
];
