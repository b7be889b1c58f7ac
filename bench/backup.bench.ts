import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

const PAGE = "./backup.page.ts";
const measured = async (name: string) => (await runInBrowser(PAGE, [name]))[0] as number;

export const measurements: Measurement[] = [
  {
    name: "restoring all stores of a full kitchen",
    unit: "× writing them",
    atMost: 2,
    run: () => measured("compareRestoring"),
  },
  { name: "memory for a backup with 500 photos", unit: "× 50", atMost: 1.5, run: () => measured("compareMaking") },
  { name: "memory for restoring 500 photos", unit: "× 50", atMost: 1.5, run: () => measured("compareBringing") },
];
