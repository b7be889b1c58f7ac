import { findLongestTask } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "the longest task while a year of an earlier version's purchases is taken over, beyond storing them",
    unit: "ms",
    atMost: 50,
    async run() {
      const storing = await findLongestTask("./earlier.page.ts", "store");
      console.log(`       storing the year itself takes ${storing.toFixed(1)} ms`);
      return (await findLongestTask("./earlier.page.ts", "takeOver")) - storing;
    },
  },
];
