import type { StockSettings } from "./stockSettings";

export type StockImportMode = "add" | "replace";

/** What one row changes of its ingredient. */
export interface PantryStockCsvUpdate extends StockSettings {
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly currentStock: number;
  /** The number of the file: an addition, or what there is. */
  readonly importValue: number;
  readonly pantryUnit: string;
  readonly resultStock: number;
  readonly resultUnit: string;
  /** Whether the stock changes at all. */
  readonly stockChange: boolean;
  readonly settingsSummary: readonly string[];
}

/** What an import would do. Nothing is written by it. */
export interface PantryStockCsvPreview {
  readonly mode: StockImportMode;
  readonly rowsFound: number;
  readonly updates: readonly PantryStockCsvUpdate[];
  /** Why rows were refused. */
  readonly skipped: readonly string[];
  readonly warnings: readonly string[];
  /** The file adds its stock once, however often it is imported. */
  readonly stockBatchId?: string;
  /** Why such a file can't be imported. */
  readonly stockBatchError?: string;
}
