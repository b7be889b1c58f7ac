import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "a photo of 8 megapixels without a barcode",
    unit: "× one that is read at once",
    atMost: 10,
    run: () => measureInBrowser("measureFruitlessReading"),
  },
  {
    name: "the longest block while three photos of 3 MB are bound to a barcode and saved",
    unit: "ms",
    atMost: 50,
    run: () => measureInBrowser("measureSaving"),
  },
];

async function measureInBrowser(name: keyof typeof import("./barcodes.page")): Promise<number> {
  const [answer] = await runInBrowser("./barcodes.page.ts", [name]);
  return answer as number;
}
