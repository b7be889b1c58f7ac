import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "reading one recipe beside 1,000 finished ones",
    unit: "× reading it alone",
    atMost: 2,
    run: async () => (await runInBrowser("./recipeQueue.page.ts", ["measurePass"]))[0] as number,
  },
];
