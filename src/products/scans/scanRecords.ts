import type { BaseStockUnit } from "../../catalogue/catalogueRecords";

/** What somebody has photographed for the household to finish: a product, the pages of a recipe, or a till slip. */
export interface NativeScan {
  readonly schemaVersion: 1;
  readonly id: string;
  readonly kind: ScanKind;
  readonly pageCount: number;
  /** The device that took the photos. */
  readonly sourceDeviceId: string;
  readonly capturedAt: string;
  readonly updatedAt: string;
  /** Its photos. Others have another id. */
  readonly nativeScanMediaId?: string;
  readonly captureTask?: SharedCaptureTask;
  /** The label of what was bought on a trip: the trip stocks it, and nobody else. */
  readonly isForTrip?: boolean;
  /** For a package without a task: what was read in its photos. It stays with them, since a reading may cost. */
  readonly photoReading?: PhotoReadingResult;
}

export type ScanKind = "product" | "recipe" | "receipt";

/** What a photo shows. Recipes and till slips have pages. */
export type ScanPhotoRole = ProductPhotoRole | "page";
export type ProductPhotoRole = "barcode" | "front" | "size" | "date";

/** Work that one device of the household does. Whoever claims it names itself. */
export interface SharedCaptureTask {
  readonly version: 1;
  readonly groupId: string;
  /** One for each photo. */
  readonly photoRoles: readonly ScanPhotoRole[];
  readonly status: "pending" | "completed";
  readonly pantryId?: string;
  readonly bookId?: string;
  readonly currency?: string;
  /** A product's details text, or a recipe as it was typed. */
  readonly text?: string;
  readonly barcodeLookup?: BarcodeLookupResult;
  readonly photoReading?: PhotoReadingResult;
  readonly processingDeviceId?: string;
  readonly completedAt?: string;
}

/** What saved products and databases say of a barcode that was read. */
export type BarcodeLookupResult =
  | { readonly barcode: string; readonly status: "found"; readonly product: FoundProduct }
  | { readonly barcode: string; readonly status: "not-found"; readonly product?: undefined };

export interface FoundProduct {
  /** The barcode as it was read. */
  readonly gtin: string;
  readonly productName: string;
  readonly brand?: string;
  readonly packageQuantity?: number;
  readonly packageUnit?: string;
  /** Who knew it. */
  readonly provider: string;
  readonly providerLabel: string;
}

/** What readers have made out of the photos of a package. What they couldn't tell, or don't agree on, is missing. */
export interface ReadProduct {
  readonly name?: string;
  readonly brand?: string;
  readonly inventoryClass?: InventoryClass;
  /** The catalogue's. */
  readonly ingredientId?: string;
  /** Of what is sold together. */
  readonly size?: { readonly quantity: number; readonly unit: BaseStockUnit };
  readonly barcode?: string;
  readonly price?: { readonly total: number; readonly currency: string | null };
  /** Why somebody has to look at it, as sentences. */
  readonly doubts: readonly string[];
}

/** What somebody uses a product for. */
export type InventoryClass = "food" | "kitchen-consumable" | "other";

export interface PhotoReadingResult extends ReadProduct {
  /** The photos that were read. Since then there may be others. */
  readonly photosId: string;
}
