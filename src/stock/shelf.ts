import { compareForUse, roundStockQuantity, type StockLot, takeInTurn, toAllocation } from "./lots";
import type { PackageDateChange } from "./packageDates";
import type { ProductAllocation, StockTransaction } from "./transactionRecord";

type Lot = { -readonly [Member in keyof StockLot]: StockLot[Member] };

/** Which lots a use may touch: a member that is absent leaves the choice free. */
export interface LotChoice {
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
  /** The unit of every transaction so far, or null once there were two. */
  unit: string | null | undefined;
  shortfall = 0;
  /** Every lot there ever was, in the order made. */
  readonly lots: Lot[] = [];
  /** Those that hold stock, in their order of use. */
  readonly #inStock: Lot[] = [];
  readonly #byLotId = new Map<string, readonly Lot[]>();
  readonly #dateChanges = new Map<string, PackageDateChange>();
  #allocations: ProductAllocation[] = [];
  #wayBack: (() => void)[] = [];

  /** Makes a transaction's changes, or none of them where the step returns an objection. */
  attempt(step: () => string | undefined): StockEffect | string {
    const before = this.shortfall;
    this.#allocations = [];
    this.#wayBack = [];
    const objection = step();
    if (objection === undefined) return { allocations: this.#allocations, shortfallChange: this.shortfall - before };
    for (const takeBack of this.#wayBack.reverse()) takeBack();
    this.shortfall = before;
    return objection;
  }

  sum(productId?: string | null): number {
    const lots = this.#inStock.filter((lot) => productId === undefined || lot.productId === productId);
    return roundStockQuantity(lots.reduce((sum, lot) => sum + lot.quantity, 0));
  }

  /** Adds stock of the package that a transaction describes. Unless it was counted, it pays back the shortfall first. */
  add(
    { lotId, productId, quantity, profileId }: Pick<StockLot, "lotId" | "productId" | "quantity" | "profileId">,
    transaction: StockTransaction,
    { counted = false } = {},
  ): void {
    const paidBack = counted ? 0 : Math.min(this.shortfall, Math.max(0, quantity));
    this.shortfall = roundStockQuantity(this.shortfall - paidBack);
    const added = roundStockQuantity(quantity - paidBack);
    if (added === 0) return;

    const siblings = this.#byLotId.get(lotId) ?? [];
    const openedAt =
      siblings.find((lot) => lot.openedAt && lot.productId === productId)?.openedAt ??
      siblings.find((lot) => lot.openedAt)?.openedAt;
    const dateChange = this.#dateChanges.get(transaction.transactionId);
    const lot: Lot = {
      lotId,
      ingredientId: transaction.ingredientId,
      productId,
      quantity: added,
      unit: transaction.unit,
      occurredAt: transaction.occurredAt,
      transaction,
      ...(dateChange && { effectiveDates: dateChange.dates, dateRemoved: dateChange.removed }),
      ...(profileId !== undefined && { profileId }),
      ...(openedAt !== undefined && { openedAt }),
    };
    this.lots.push(lot);
    this.#byLotId.set(lotId, [...siblings, lot]);
    this.#place(lot);
    this.#allocations.push(toAllocation(lot, added));
    this.#wayBack.push(() => {
      this.lots.pop();
      this.#byLotId.set(lotId, siblings);
      this.#displace(lot);
    });
  }

  /** Takes stock in its order of use and says how much there was to take. */
  take(amount: number, { lotId, productId, accepts = () => true }: LotChoice = {}): number {
    const lots = lotId === undefined ? this.#inStock : [...this.lotsOf(lotId)].sort(compareForUse);
    const takings = takeInTurn(
      lots,
      amount,
      (lot) => (productId === undefined || lot.productId === productId) && accepts(lot),
    );
    for (const { lot, quantity } of takings) {
      this.#change(lot, { quantity: roundStockQuantity(lot.quantity - quantity) });
      this.#allocations.push(toAllocation(lot, -quantity));
    }
    return roundStockQuantity(takings.reduce((sum, { quantity }) => sum + quantity, 0));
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

  #change(lot: Lot, members: Partial<Lot>): void {
    const before = { ...lot };
    this.#replace(lot, members);
    this.#wayBack.push(() => this.#replace(lot, before));
  }

  #replace(lot: Lot, members: Partial<Lot>): void {
    if (lot.quantity > 0) this.#displace(lot);
    Object.assign(lot, members);
    if (lot.quantity > 0) this.#place(lot);
  }

  #place(lot: Lot): void {
    this.#inStock.splice(this.#placeOf(lot), 0, lot);
  }

  #displace(lot: Lot): void {
    this.#inStock.splice(this.#inStock.indexOf(lot, this.#placeOf(lot)), 1);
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
