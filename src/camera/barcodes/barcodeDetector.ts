import { readRetailDigits } from "./retailFormats";

/** What some browsers bring themselves. */
interface BarcodeDetector {
  detect(
    picture: ImageBitmapSource,
  ): Promise<readonly { readonly format: string; readonly rawValue: string; readonly boundingBox?: DOMRectReadOnly }[]>;
}

export interface DetectedBarcode {
  readonly digits: string;
  readonly box: DOMRectReadOnly | undefined;
}

/** The barcodes of packages that the browser itself finds. None where it can't look for any. */
export async function detectBarcodes(picture: ImageBitmapSource): Promise<readonly DetectedBarcode[]> {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: new () => BarcodeDetector };
  if (!BarcodeDetector) return [];
  try {
    const found = await new BarcodeDetector().detect(picture);
    return found.flatMap(({ format, rawValue, boundingBox: box }) => {
      const digits = readRetailDigits(format, rawValue);
      return digits ? { digits, box } : [];
    });
  } catch {
    return [];
  }
}
