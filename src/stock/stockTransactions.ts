/**
 * Quantities are never stored. Every change of stock is a transaction in one ledger, and what the household has is
 * what a replay of the ledger makes of them. This is the door to the records and their stored form.
 */
export { nextStockActionOrder, STOCK_ACTION_ORDER_KEY } from "./actionOrder";
export { isCalendarDateBefore, validCalendarDate } from "./calendarDate";
export {
  isStockLedger,
  type ParsedStockLedger,
  parseStockLedger,
  STOCK_LEDGER_SCHEMA_VERSION,
  STOCK_LEDGER_STORAGE_VERSION,
  type StockLedger,
  serializeStockLedger,
} from "./ledgerFormat";
export {
  isPackageDateChangeSourceId,
  originalPackageDates,
  type PackageDateChange,
  type PackageDates,
  packageDateCorrectionSourceId,
  packageDateRemovalSourceId,
  parsePackageDateChange,
} from "./packageDates";
export {
  canonicalStockTransactionFacts,
  isSameCanonicalJson,
  isSameStockTransaction,
  stripRecordingMetadata,
} from "./transactionFacts";
export {
  type DateConfidence,
  isStockTransaction,
  type ProductAbsoluteQuantity,
  type ProductAllocation,
  type ReceiptCountAnchor,
  type ReceiptCountSourceRecord,
  STOCK_KINDS,
  type StockKind,
  type StockTransaction,
} from "./transactionRecord";
