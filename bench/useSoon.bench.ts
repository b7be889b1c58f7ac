import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

const measure = async (name: string) => (await runInBrowser("useSoon.page.tsx", [name]))[0] as number;

export const measurements: Measurement[] = [
  {
    name: "frames until the first of 2,000 recipes that use what won't keep",
    unit: "frames",
    atMost: 4,
    run: () => measure("countFramesToFirst"),
  },
  {
    name: "the longest frame while the others come",
    unit: "ms",
    atMost: 50,
    run: () => measure("measureLongestFrame"),
  },
];
