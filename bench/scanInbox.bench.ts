/*
 * Bounds the cost of the inbox and of a product's review. Each measurement calls one export of the
 * page by its name and takes the single number it returns.
 */
import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

const measure = async (name: string) => (await runInBrowser("scanInbox.page.tsx", [name]))[0] as number;

export const measurements: Measurement[] = [
  {
    name: "opening an inbox of 500 entries",
    unit: "× one of 20",
    atMost: 4,
    run: () => measure("compareOpening"),
  },
  {
    name: "what an open inbox parses while nothing changes",
    unit: "texts",
    atMost: 0,
    // With a bound of 0, a single parsed text is a miss.
    run: () => measure("countParsing"),
  },
  {
    name: "a key in a product's review with both comparisons below it",
    unit: "× without them",
    atMost: 1.5,
    run: () => measure("compareKeys"),
  },
];
