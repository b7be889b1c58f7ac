import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "a press on Next Step with 60 ingredients, until the step is painted",
    unit: "ms",
    atMost: 50,
    run: async () => (await runInBrowser("cook.page.tsx", ["measureNextStep"]))[0] as number,
  },
];
