/*
 * Holds the cost of stocking packages and of handling their photos to fixed bounds, with all the
 * work done in pages that run in a browser. The first figure is a ratio of the same work at two
 * sizes, so the speed of the machine largely cancels out. The others are absolute limits of 50 ms.
 */
import { findLongestTask, measureWork, runInBrowser } from "./browser";
import { type Measurement, median } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "stocking a scanned package beside 1,000 stocked ones",
    unit: "× the same beside 10",
    atMost: 4,
    async run() {
      // Only the preparation differs: stockMany leaves 1,000 packages behind and stockFew 10,
      // before the same 15 stockings.
      const measure = (prepare: string) => measureWork("./receipts.page.ts", prepare, "stockMore");
      const ratios: number[] = [];
      // The browser tells its time in hundredths of a second.
      for (let round = 0; round < 3; round += 1) {
        // A round of 12 ms against 4 ms would give 3, within the bound of 4.
        ratios.push((await measure("stockMany")) / (await measure("stockFew")));
      }
      return median(ratios);
    },
  },
  {
    name: "the longest block while one of a package's three photos of 3 MB is replaced",
    unit: "ms",
    atMost: 50,
    run: async () => (await runInBrowser("./receipts.page.ts", ["measureReplacing"]))[0] as number,
  },
  {
    name: "the longest block while the 12 pages of a slip go to its readers",
    unit: "ms",
    atMost: 50,
    run: async () => (await runInBrowser("./slipReading.page.ts", ["measureReadingPages"]))[0] as number,
  },
  {
    name: "the longest task while a package's three photos of 12 megapixels are read in both looks",
    unit: "ms",
    atMost: 50,
    run: () => findLongestTask("./packageReading.page.ts", "readPhotosTwice"),
  },
];
