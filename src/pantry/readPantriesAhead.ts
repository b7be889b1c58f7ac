import { type PausingWork, workInTurns } from "../base/nextTask";
import { planPantryStockLedgerRead, readStockLedgerQuantities } from "../stock/stockLedger";
import { getDeviceStore } from "../storage/deviceStore";
import { getCatalogueItems } from "./catalogueItems";
import { PANTRY_KEYS, readPantryState } from "./pantryState";

/** Reads pantries and stock piece by piece. Each piece is kept, so whoever reads them next has little left to do. */
export default async function readPantriesAhead(): Promise<void> {
  for (const key of PANTRY_KEYS) await getDeviceStore()?.unpackAhead(key);
  await workInTurns(readPieces());
}

function* readPieces(): PausingWork<void> {
  getCatalogueItems();
  yield;
  const ledger = planPantryStockLedgerRead().result.value;
  yield;
  readStockLedgerQuantities(ledger);
  yield;
  readPantryState();
}
