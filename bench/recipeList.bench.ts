import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

const measure = async (name: string) => (await runInBrowser("recipeList.page.tsx", [name]))[0] as number;

export const measurements: Measurement[] = [
  {
    name: "the first recipes of 2,000 in sight",
    unit: "× the same for 200",
    atMost: 2,
    run: () => measure("measureFirstPaint"),
  },
  {
    name: "a key press in the search of 2,000 recipes, until the list is painted",
    unit: "ms",
    atMost: 50,
    run: () => measure("measureKeyPress"),
  },
  {
    name: "a key press or a tick among all ingredients that can be excluded, until the list is painted",
    unit: "ms",
    atMost: 50,
    run: () => measure("measureExclusions"),
  },
  {
    name: "the longest frame while 2,000 recipes are scrolled through",
    unit: "ms",
    atMost: 50,
    run: () => measure("measureScrolling"),
  },
];
