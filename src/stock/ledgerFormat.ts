import { areDistinct, isListOf, isRecord, isText, membersOf, type PlainRecord, parseJson } from "../base/guards";
import { findToldCounts, isUntoldCount, retellCounts } from "./countAnchor";
import type { PurchaseTargetRevision } from "./purchases/purchaseTargetRecords";
import type { ReplacedRow } from "./purchases/replacedRows";
import { DATE_CONFIDENCES, isStockTransaction, STOCK_KINDS, type StockTransaction } from "./transactionRecord";

/** Every stock transaction of the household, in the order in which this device recorded or received them. */
export interface StockLedger {
  readonly schemaVersion: 1;
  readonly transactions: readonly StockTransaction[];
  readonly updatedAt: string;
  /** What was bought on till slips: it counts like transactions, and is stored by itself. */
  readonly purchases?: readonly PurchaseTargetRevision[];
  /** Some purchases can't be read: what the ledger doesn't know may be theirs. */
  readonly lacksPurchases?: boolean;
  /** Rows of one package, as the purchases' own list names them. */
  readonly replacedRows?: readonly ReplacedRow[];
  /** The same as the oldest ledgers have it. It stays until the upkeep has taken it over. */
  readonly purchaseAliases?: readonly unknown[];
}

const STOCK_LEDGER_SCHEMA_VERSION = 1;
/** The newest form of the stored text. Version 1 is the ledger's plain JSON, 2 and 3 are packed. */
export const STOCK_LEDGER_STORAGE_VERSION = 3;

export interface ParsedStockLedger {
  readonly ledger: StockLedger;
  readonly storageVersion: 1 | 2 | 3;
}

export function isStockLedger(value: unknown): value is StockLedger {
  if (!isRecord(value) || value.schemaVersion !== STOCK_LEDGER_SCHEMA_VERSION || !isText(value.updatedAt)) return false;
  const { transactions } = value;
  return isListOf(transactions, isValidTransaction) && haveOwnIds(transactions);
}

/** A transaction never changes, so each is checked once, however often its ledger is stored. */
function isValidTransaction(value: unknown): value is StockTransaction {
  if (isRecord(value) && checked.has(value)) return true;
  if (!isStockTransaction(value)) return false;
  checked.add(value);
  return true;
}

const checked = new WeakSet<object>();

function isWhole(row: unknown): row is StockTransaction {
  return isRecord(row) && isUntoldCount(row)
    ? isStockTransaction({ ...row, receiptTargetContextVersion: undefined })
    : isValidTransaction(row);
}

/** The rows as they were recorded, or undefined where one is none. What is told here needs no check of its own. */
function readRows(rows: readonly unknown[]): readonly StockTransaction[] | undefined {
  if (!rows.every(isWhole)) return undefined;
  const transactions = retellCounts(rows);
  for (const row of transactions) checked.add(row);
  return transactions;
}

/**
 * The stored text: a transaction is a list of fixed positions, and texts that many transactions share stand once
 * in a table.
 */
export function serializeStockLedger(ledger: StockLedger): string {
  if (!isStockLedger(ledger)) throw new Error("Provendi stopped before saving an invalid pantry stock ledger.");
  const tables = { units: [], notes: [], originDeviceIds: [], timestamps: [] } satisfies Tables;
  const places = { units: new Map(), notes: new Map(), originDeviceIds: new Map(), timestamps: new Map() };
  const intern: Intern = (name, text) => {
    const table: string[] = tables[name];
    const known = places[name].get(text);
    if (known !== undefined) return known;
    places[name].set(text, table.length);
    return table.push(text) - 1;
  };
  const needsExtension = ledger.transactions.some(({ schemaVersion }) => schemaVersion === 2);
  const toldCounts = findToldCounts(ledger.transactions);
  const counted = new Map<string, number>();
  const placeOf = (purchase: unknown) => {
    const text = JSON.stringify(purchase);
    const place = counted.get(text) ?? counted.size;
    counted.set(text, place);
    return place;
  };
  const rows = ledger.transactions.map((row) => {
    const isToldCount = toldCounts.has(row);
    // The places of what it shares, and whether rows end in an extension, are all that can change in a row's text.
    const placed = PLACED.map(([name, column]) => column.pack(row[name], intern)).join();
    const form = `${placed} ${needsExtension && (isToldCount ? "told" : "whole")}`;
    const kept = keptTexts.get(row);
    if (kept?.form === form) return kept.text;
    const packed = COLUMNS.map(([name, column]) => column.pack(row[name], intern));
    const extension = needsExtension ? [packExtension(row, isToldCount, placeOf)] : [];
    const text = JSON.stringify([...packed, ...extension]);
    const hasPlacedPurchases = isToldCount && Boolean(row.receiptTargetAnchor?.observedTargets.length);
    if (!hasPlacedPurchases) keptTexts.set(row, { form, text });
    return text;
  });
  const updatedAtIndex = intern("timestamps", ledger.updatedAt);
  const countedPurchases = counted.size > 0 ? [...counted.keys()].map((text) => JSON.parse(text)) : undefined;
  const before = JSON.stringify({
    schemaVersion: needsExtension ? 3 : 2,
    ...tables,
    countedPurchases,
    purchaseAliases: ledger.purchaseAliases?.length ? ledger.purchaseAliases : undefined,
  });
  return `${before.slice(0, -1)},"transactions":[${rows.join()}],"updatedAtIndex":${updatedAtIndex}}`;
}

/** A transaction never changes: its text is made once, for each form of ledger that it stands in. */
const keptTexts = new WeakMap<StockTransaction, { readonly form: string; readonly text: string }>();

/** The ledger of a stored text in any of its versions, or undefined where it can't be read whole. */
export function parseStockLedger(text: string): ParsedStockLedger | undefined {
  const stored = parseJson(text);
  if (isStockLedger(stored)) return { ledger: withListedAliases(stored, stored.purchaseAliases), storageVersion: 1 };
  const packed = unpackRows(stored);
  if (!packed) return undefined;
  const { version, rows, purchaseAliases, ...members } = packed;
  const ledger = { schemaVersion: STOCK_LEDGER_SCHEMA_VERSION, transactions: readRows(rows), ...members };
  if (!isStockLedger(ledger)) return undefined;
  const { schemaVersion, transactions, updatedAt } = ledger;
  const read = withListedAliases({ schemaVersion, transactions, updatedAt }, purchaseAliases);
  return { ledger: read, storageVersion: version };
}

function withListedAliases({ purchaseAliases: _any, ...ledger }: StockLedger, aliases: unknown): StockLedger {
  return Array.isArray(aliases) && aliases.length > 0 ? { ...ledger, purchaseAliases: aliases } : ledger;
}

/** What of a damaged ledger is sound, for whoever can bring the rest. Its amounts would be untrue. */
export function parseSoundStockRows(text: string): StockLedger | undefined {
  const stored = parseJson(text);
  const { transactions: plain, ...members } = membersOf(stored);
  const { rows, updatedAt, purchaseAliases }: Partial<UnpackedRows> = unpackRows(stored) ?? { ...members, rows: plain };
  if (!Array.isArray(rows)) return undefined;
  const known = new Set<string>();
  const isNew = (id: string) => !known.has(id) && known.add(id);
  const transactions = retellCounts(rows.filter(isWhole)).filter(
    (row) => isValidTransaction(row) && isNew(`transaction ${row.transactionId}`) && isNew(`key ${row.idempotencyKey}`),
  );
  return withListedAliases(
    { schemaVersion: STOCK_LEDGER_SCHEMA_VERSION, transactions, updatedAt: isText(updatedAt) ? updatedAt : "" },
    purchaseAliases,
  );
}

interface UnpackedRows {
  readonly version: 2 | 3;
  readonly rows: unknown;
  readonly purchaseAliases: unknown;
  readonly updatedAt: unknown;
}

function unpackRows(stored: unknown) {
  if (!isRecord(stored) || !hasTables(stored) || !Array.isArray(stored.transactions)) return undefined;
  const { schemaVersion: version, purchaseAliases } = stored;
  if (version !== 2 && version !== 3) return undefined;
  const lengths = version === 3 ? [COLUMNS.length + 1] : [COLUMNS.length, COLUMNS.length - LATE_COLUMNS];
  const tables: Tables = stored;
  const counted = Array.isArray(stored.countedPurchases) ? stored.countedPurchases : [];
  const rows = stored.transactions.map((tuple: unknown) =>
    Array.isArray(tuple) && lengths.includes(tuple.length) ? unpack(tuple, tables, counted) : undefined,
  );
  return { version, rows, purchaseAliases, updatedAt: at(tables.timestamps, stored.updatedAtIndex) } as const;
}

type TableName = "units" | "notes" | "originDeviceIds" | "timestamps";
type Tables = Record<TableName, readonly string[]>;
type Intern = (table: TableName, text: string) => number;

/**
 * How one member is stored. Reading gives undefined for an absent member and null for an unreadable one, which no
 * valid transaction has.
 */
interface Column {
  pack(value: unknown, intern: Intern): unknown;
  unpack(value: unknown, tables: Tables): unknown;
}

const asIs: Column = { pack: (value) => value, unpack: (value) => value ?? null };
const orNull: Column = { pack: (value) => value ?? null, unpack: (value) => value ?? undefined };

function shared(table: TableName): Column {
  return { pack: (value, intern) => intern(table, String(value)), unpack: (place, tables) => at(tables[table], place) };
}

function listed(members: readonly string[]): Column {
  return { pack: (value) => members.indexOf(String(value)), unpack: (place) => at(members, place) };
}

/** A member that may be absent, stored as a place: any negative one stands for none. */
function orMinusOne(column: Column): Column {
  return {
    pack: (value, intern) => (value === undefined ? -1 : column.pack(value, intern)),
    unpack: (place, tables) =>
      Number.isInteger(place) && Number(place) < 0 ? undefined : column.unpack(place, tables),
  };
}

const COLUMNS: readonly (readonly [keyof StockTransaction, Column])[] = [
  ["transactionId", asIs],
  ["idempotencyKey", asIs],
  ["ingredientId", asIs],
  ["kind", listed(STOCK_KINDS)],
  ["quantityDelta", asIs],
  ["absoluteQuantity", orNull],
  ["unit", shared("units")],
  ["previousQuantity", asIs],
  ["resultingQuantity", asIs],
  ["sourceId", orNull],
  ["note", orMinusOne(shared("notes"))],
  ["bestBeforeDate", orNull],
  ["expiryDate", orNull],
  ["dateConfidence", orMinusOne(listed(DATE_CONFIDENCES))],
  ["dateOcrText", orNull],
  ["productName", orNull],
  ["originDeviceId", shared("originDeviceIds")],
  ["occurredAt", shared("timestamps")],
  ["recordedAt", shared("timestamps")],
  ["sellByDate", orNull],
  ["packagedDate", orNull],
];
/** The columns that hold places in the ledger's tables. */
const PLACED = COLUMNS.filter(([name]) =>
  ["unit", "note", "originDeviceId", "occurredAt", "recordedAt"].includes(name),
);
/** The last columns came later: the oldest packed ledgers end before them. */
const LATE_COLUMNS = 2;

/** The members of version 2 and their short names in the extension, the last position of a tuple. */
const EXTENSION: readonly (readonly [string, keyof StockTransaction])[] = [
  ["allocations", "productAllocations"],
  ["absolute", "productAbsoluteQuantity"],
  ["opened", "openedLotIds"],
  ["reverse", "reverseTransactionIds"],
  ["fence", "sharedTripFence"],
  ["line", "purchaseLineId"],
  ["cohort", "purchaseCohortId"],
  ["local", "localOrder"],
  ["canonical", "canonicalOrder"],
  ["receiptV", "receiptTargetContextVersion"],
  ["receiptAnchor", "receiptTargetAnchor"],
  ["receiptSources", "receiptTargetSourceRecords"],
];

/** What the rows before a count tell. Its version stays, and says that there is more, and so do the purchases counted. */
const TOLD = new Set<string>(["receiptTargetAnchor", "receiptTargetSourceRecords"]);

function packExtension(row: StockTransaction, isToldCount: boolean, placeOf: (purchase: unknown) => number): unknown {
  if (row.schemaVersion === 1) return null;
  const extension: PlainRecord = { v: 2 };
  for (const [short, name] of EXTENSION) {
    if (row[name] !== undefined && !(isToldCount && TOLD.has(name))) extension[short] = row[name];
  }
  const counted = isToldCount ? (row.receiptTargetAnchor?.observedTargets ?? []) : [];
  if (counted.length > 0) extension.counted = counted.map(placeOf);
  return extension;
}

function unpack(tuple: readonly unknown[], tables: Tables, counted: readonly unknown[]): unknown {
  const row: PlainRecord = { schemaVersion: 1 };
  const keep = (name: string, value: unknown) => {
    if (value !== undefined) row[name] = value;
  };
  COLUMNS.forEach(([name, column], place) => {
    keep(name, column.unpack(tuple[place], tables));
  });
  const extension = tuple[COLUMNS.length] ?? null;
  if (extension === null) return row;
  if (!isRecord(extension) || extension.v !== 2) return undefined;
  row.schemaVersion = 2;
  for (const [short, name] of EXTENSION) keep(name, extension[short]);
  if (Array.isArray(extension.counted)) row.countedPurchases = extension.counted.map((place) => counted[Number(place)]);
  return row;
}

function at(table: readonly string[], place: unknown): string | null {
  return Number.isInteger(place) ? (table[Number(place)] ?? null) : null;
}

function hasTables(stored: PlainRecord): stored is PlainRecord & Tables {
  return ["units", "notes", "originDeviceIds", "timestamps"].every((name) => isListOf(stored[name], isText));
}

function haveOwnIds(transactions: readonly StockTransaction[]): boolean {
  return (
    areDistinct(transactions.map(({ transactionId }) => transactionId)) &&
    areDistinct(transactions.map(({ idempotencyKey }) => idempotencyKey))
  );
}
