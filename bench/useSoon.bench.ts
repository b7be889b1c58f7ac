/*
 * Has a browser run two functions of the page module, and limits the frames until the first recipe
 * and the longest task compared with a plain list.
 */
import { compareInBrowser, PLAIN_LIST_UNIT, runInBrowser } from "./browser";
import type { Measurement } from "./measure";

const PAGE = "useSoon.page.tsx";

export const measurements: Measurement[] = [
  {
    name: "frames until the first of 2,000 recipes that use what won't keep",
    unit: "frames",
    atMost: 4,
    run: async () => (await runInBrowser(PAGE, ["countFramesToFirst"]))[0] as number,
  },
  {
    name: "the longest task while the others come",
    unit: PLAIN_LIST_UNIT,
    atMost: 3.5,
    run: () => compareInBrowser(PAGE, "findAll", "longestTask"),
  },
];
