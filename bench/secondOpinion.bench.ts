import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "a key in an import with 180 compared rows below it",
    unit: "× without them",
    atMost: 1.5,
    run: async () => (await runInBrowser("secondOpinion.page.tsx", ["compareKeys"]))[0] as number,
  },
];
