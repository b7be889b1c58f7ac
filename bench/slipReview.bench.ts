import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "a key in a till slip of 160 rows beside twelve answers",
    unit: "ms",
    atMost: 50,
    run: async () => (await runInBrowser("slipReview.page.tsx", ["timeSlowestKey"]))[0] as number,
  },
];
