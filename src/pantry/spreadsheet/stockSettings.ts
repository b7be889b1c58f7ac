import { type CsvRow, isThousandOrOne, parseCsvNumber } from "../../base/csv";
import { coerceStockUnitChoice, getActivePackageSize } from "../../catalogue/purchase/stockUnits";
import type { PantryItem } from "../pantryRecords";

/** What a row of the spreadsheet changes besides the stock. A package is changed whole. */
export interface StockSettings {
  readonly minimumStock?: number;
  readonly availableInPantry?: boolean;
  readonly packageSize?: number;
  readonly packageUnit?: string;
  readonly packageLabel?: string;
  readonly roundShoppingToPackageSize?: boolean;
  readonly notes?: string;
}

type SettingValue = number | boolean | string;

interface Setting {
  readonly column: keyof StockSettings;
  /** Nothing for a cell that makes no sense. */
  readonly read: (cell: string, item: PantryItem, hasDecimalCommas: boolean) => SettingValue | undefined;
  readonly isSame: (value: SettingValue, item: PantryItem) => boolean;
  readonly summarize: (value: SettingValue) => string;
}

const readAtLeast =
  (least: number): Setting["read"] =>
  (cell, _item, hasDecimalCommas) => {
    const value = parseCsvNumber(cell, hasDecimalCommas);
    return Number.isFinite(value) && value >= least ? value : undefined;
  };

const ANSWERS = new Map([
  ...["true", "yes", "1", "checked"].map((word) => [word, true] as const),
  ...["false", "no", "0", "unchecked"].map((word) => [word, false] as const),
]);
const readAnswer: Setting["read"] = (cell) => ANSWERS.get(cell.toLowerCase());

const activeOf = (item: PantryItem) => getActivePackageSize(item.packageSizes);

const SETTINGS: readonly Setting[] = [
  {
    column: "minimumStock",
    read: readAtLeast(0),
    isSame: (value, item) => value === item.minimumStock,
    summarize: (value) => `Minimum stock: ${value}`,
  },
  {
    column: "availableInPantry",
    read: readAnswer,
    // Files say "true" of everything, also of what no pantry holds: it must not fill the pantry with the catalogue.
    isSame: (value, item) => value === true || !item.availableInPantry,
    summarize: (value) => `Available in pantry: ${value}`,
  },
  {
    column: "packageSize",
    read: readAtLeast(1e-7),
    isSame: (value, item) => value === activeOf(item)?.size,
    summarize: (value) => `Package size: ${value}`,
  },
  {
    column: "packageUnit",
    read: (cell, item) => coerceStockUnitChoice(item, cell) || undefined,
    isSame: (value, item) => value === activeOf(item)?.unit,
    summarize: (value) => `Package unit: ${value}`,
  },
  {
    column: "packageLabel",
    read: (cell) => cell,
    isSame: (value, item) => value === activeOf(item)?.label,
    summarize: (value) => `Package label: ${value}`,
  },
  {
    column: "roundShoppingToPackageSize",
    read: readAnswer,
    isSame: (value, item) => value === (item.roundShoppingToPackageSize ?? true),
    summarize: (value) => `Round shopping: ${value}`,
  },
  {
    column: "notes",
    read: (cell) => cell,
    isSame: (value, { notes }) => value === notes.replace(/\r\n?/g, "\n").trim(),
    summarize: () => "Notes updated",
  },
];

export const STOCK_SETTING_COLUMNS: readonly (keyof StockSettings)[] = SETTINGS.map(({ column }) => column);

interface SettingChanges {
  readonly settings: StockSettings;
  readonly settingsSummary: readonly string[];
  readonly warnings: readonly string[];
}

/** What a row says otherwise than the ingredient has it. An empty cell says nothing. */
export function readStockSettings(row: CsvRow, item: PantryItem, hasDecimalCommas: boolean): SettingChanges {
  const warnings: string[] = [];
  const changes = SETTINGS.flatMap(({ column, read, isSame, summarize }) => {
    const cell = row.get(column) ?? "";
    if (cell === "") return [];
    const value = read(cell, item, hasDecimalCommas);
    if (value !== undefined && isSame(value, item)) return [];
    if (value === undefined || (typeof value === "number" && isThousandOrOne(cell, hasDecimalCommas))) {
      const unit = column === "packageUnit" ? ` "${cell}"` : "";
      warnings.push(`${item.name}: invalid ${column}${unit} skipped.`);
      return [];
    }
    return [{ column, value, summary: summarize(value) }];
  });

  const active = activeOf(item);
  const isOfPackage = ({ column }: { readonly column: string }) => column.startsWith("package");
  const hasSize = active !== undefined || changes.some(({ column }) => column === "packageSize");
  const kept = hasSize ? changes : changes.filter((change) => !isOfPackage(change));
  if (kept.length < changes.length) warnings.push(`${item.name}: package skipped because it has no size.`);
  const settings: StockSettings = {
    ...(kept.some(isOfPackage) && {
      packageSize: active?.size,
      packageUnit: active?.unit ?? item.unit,
      packageLabel: active?.label ?? "",
    }),
    ...Object.fromEntries(kept.map(({ column, value }) => [column, value])),
  };
  return { settings, settingsSummary: kept.map(({ summary }) => summary), warnings };
}
