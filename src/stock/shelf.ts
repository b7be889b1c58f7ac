import { compareForUse, roundStockQuantity, type StockLot, takeInTurn, toAllocation } from "./lots";
import { originalPackageDates, type PackageDateChange } from "./packageDates";
import type { ProductAllocation, StockTransaction } from "./transactionRecord";

type Lot = { -readonly [Member in keyof StockLot]: StockLot[Member] };

/** Which lots a use may touch: a member that is absent leaves the choice free. */
interface LotChoice {
  readonly lotId?: string;
  /** Null is stock of no known product. */
  readonly productId?: string | null;
  readonly accepts?: (lot: StockLot) => boolean;
}

/** What one transaction did, so that it can be undone. */
export interface StockEffect {
  /** Positive where stock was added, negative where it was taken. */
  readonly allocations: readonly ProductAllocation[];
  readonly shortfallChange: number;
}

/**
 * One ingredient's stock while the ledger is replayed: its lots, and the shortfall, which is what was used beyond
 * them and what later stock pays back first.
 */
export class Shelf {
  /** What the stock is recorded in, or null once there were two units and no count since. */
  unit: string | null | undefined;
  shortfall = 0;
  /** Every lot there ever was, in the order made. */
  readonly lots: Lot[] = [];
  /** Those that hold stock, in their order of use. */
  #inStock: Lot[] = [];
  readonly #byLotId = new Map<string, Lot[]>();
  readonly #dateChanges = new Map<string, PackageDateChange>();
  /** What is added and taken, while it is being noted. */
  #notes: ProductAllocation[] | undefined;

  /** Runs a transaction's changes and notes what they did. An objection of the step is returned in its place. */
  note(step: () => string | undefined): StockEffect | string {
    const before = this.shortfall;
    const allocations: ProductAllocation[] = [];
    this.#notes = allocations;
    const objection = step();
    this.#notes = undefined;
    return objection ?? { allocations, shortfallChange: this.shortfall - before };
  }

  /** Remembers the stock as it stands. The function returned puts it back. */
  hold(): () => void {
    const { shortfall } = this;
    const inStock = [...this.#inStock];
    const quantities = inStock.map(({ quantity }) => quantity);
    const count = this.lots.length;
    return () => {
      this.shortfall = shortfall;
      this.#inStock = inStock;
      for (const [index, lot] of inStock.entries()) lot.quantity = quantities[index]!;
      for (const { lotId } of this.lots.splice(count)) this.#byLotId.get(lotId)?.pop();
    };
  }

  /** Forgets all stock, for a count that begins anew. */
  clear(): void {
    this.shortfall = 0;
    this.lots.length = 0;
    this.#inStock = [];
    this.#byLotId.clear();
  }

  sum(productId?: string | null): number {
    let sum = 0;
    for (const lot of this.#inStock) if (productId === undefined || lot.productId === productId) sum += lot.quantity;
    return roundStockQuantity(sum);
  }

  /** Adds stock of the package that a transaction describes. Unless it was counted, it pays back the shortfall first. */
  add(
    { lotId, productId, quantity, profileId }: Pick<StockLot, "lotId" | "productId" | "quantity" | "profileId">,
    transaction: StockTransaction,
    isCounted = false,
  ): void {
    const paidBack = isCounted ? 0 : Math.min(this.shortfall, Math.max(0, quantity));
    this.shortfall = roundStockQuantity(this.shortfall - paidBack);
    const added = roundStockQuantity(quantity - paidBack);
    if (added === 0) return;

    const siblings = this.#byLotId.get(lotId);
    const dateChange = this.#dateChanges.get(transaction.transactionId);
    const lot: Lot = {
      lotId,
      ingredientId: transaction.ingredientId,
      productId,
      quantity: added,
      unit: transaction.unit,
      occurredAt: transaction.occurredAt,
      transaction,
      effectiveDates: dateChange?.dates ?? originalPackageDates(transaction),
      dateRemoved: dateChange?.removed,
      profileId,
      openedAt: siblings && findOpening(siblings, productId),
    };
    this.lots.push(lot);
    if (siblings) siblings.push(lot);
    else this.#byLotId.set(lotId, [lot]);
    this.#place(lot);
    this.#notes?.push(toAllocation(lot, added));
  }

  /** Takes stock in its order of use and says how much there was to take. */
  take(amount: number, { lotId, productId, accepts }: LotChoice = {}): number {
    const lots = lotId === undefined ? this.#inStock : this.#stockOf(lotId);
    const takings = takeInTurn(
      lots,
      amount,
      (lot) => (productId === undefined || lot.productId === productId) && (!accepts || accepts(lot)),
    );
    let taken = 0;
    for (const { lot, quantity } of takings) {
      this.#change(lot, { quantity: roundStockQuantity(lot.quantity - quantity) });
      this.#notes?.push(toAllocation(lot, -quantity));
      taken += quantity;
    }
    return roundStockQuantity(taken);
  }

  markOpened(lotIds: readonly string[], openedAt: string): void {
    for (const lot of lotIds.flatMap((lotId) => this.lotsOf(lotId))) this.#change(lot, { openedAt });
  }

  /** Gives a package other dates, on the shelf and where it comes back later. */
  changeDates(change: PackageDateChange): void {
    this.#dateChanges.set(change.targetId, change);
    for (const lot of this.lotsOf(change.targetId)) {
      if (lot.transaction.transactionId !== change.targetId) continue;
      this.#change(lot, { effectiveDates: change.dates, dateRemoved: change.removed });
    }
  }

  lotsOf(lotId: string): readonly StockLot[] {
    return this.#byLotId.get(lotId) ?? [];
  }

  #stockOf(lotId: string): readonly Lot[] {
    const lots = (this.#byLotId.get(lotId) ?? []).filter(({ quantity }) => quantity > 0);
    return lots.length > 1 ? lots.sort(compareForUse) : lots;
  }

  /** Changes a lot without losing its place in the order of use. */
  #change(lot: Lot, members: Partial<Lot>): void {
    if (lot.quantity > 0) this.#inStock.splice(this.#inStock.indexOf(lot, this.#placeOf(lot)), 1);
    Object.assign(lot, members);
    if (lot.quantity > 0) this.#place(lot);
  }

  #place(lot: Lot): void {
    this.#inStock.splice(this.#placeOf(lot), 0, lot);
  }

  /** The first place whose lot isn't used before this one. */
  #placeOf(lot: Lot): number {
    let from = 0;
    let to = this.#inStock.length;
    while (from < to) {
      const middle = (from + to) >> 1;
      if (compareForUse(this.#inStock[middle]!, lot) < 0) from = middle + 1;
      else to = middle;
    }
    return from;
  }
}

/** When a package was opened, so that what comes back into it is open as well. */
function findOpening(lots: readonly StockLot[], productId: string | null): string | undefined {
  return (lots.find((lot) => lot.openedAt && lot.productId === productId) ?? lots.find((lot) => lot.openedAt))
    ?.openedAt;
}
