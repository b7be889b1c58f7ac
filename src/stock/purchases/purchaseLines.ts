import { groupBy } from "../../base/groups";
import { memoizeByObject } from "../../base/memo";
import { compareCodeUnits } from "../../base/order";
import type { StockTransaction } from "../transactionRecord";
import { buildLineRows } from "./purchaseRows";
import type { PurchaseTargetRevision } from "./purchaseTargetRecords";
import { findStockedReadings, readingOf, slipKeyOf } from "./slipReadings";

/** What the purchases of one line come to. */
export interface PurchaseLine {
  readonly purchases: readonly PurchaseTargetRevision[];
  /** The one that counts. An undo that counts says that nothing was bought. */
  readonly inForce: PurchaseTargetRevision | undefined;
  /** The line's packages as rows for the replay, in the amounts that count now. */
  readonly rows: readonly StockTransaction[];
}

export interface SettledPurchases {
  readonly lines: readonly PurchaseLine[];
  readonly rows: readonly StockTransaction[];
  /** Those that count, each for its line. */
  readonly inForceIds: ReadonlySet<string>;
  /** Why a purchase has no effect, by its id. */
  readonly objections: ReadonlyMap<string, string>;
}

/**
 * Which purchase of each line counts: the same on every device that knows the same ones, whatever came first. A line that
 * stays as it was keeps its very rows.
 */
export const settlePurchases = memoizeByObject((purchases: readonly PurchaseTargetRevision[]): SettledPurchases => {
  const before = latest;
  latest = new Map();
  const readings = findStockedReadings(purchases);
  for (const [key, own] of groupBy(purchases, lineKeyOf)) {
    const known = before.get(key);
    const reading = readings.get(slipKeyOf(own[0]!)) ?? "";
    const isSame =
      known?.reading === reading &&
      known.purchases.length === own.length &&
      own.every((one, at) => one === known.purchases[at]);
    latest.set(key, isSame ? known : { purchases: own, reading, ...settleLine(own, reading) });
  }
  const lines = [...latest.values()];
  return {
    lines,
    rows: lines.flatMap(({ rows }) => rows),
    inForceIds: new Set(lines.flatMap(({ inForce }) => inForce?.id ?? [])),
    objections: new Map(lines.flatMap(({ objections }) => [...objections])),
  };
});

interface KnownLine extends PurchaseLine {
  /** The one whose purchases count on this slip. */
  readonly reading: string;
  readonly objections: ReadonlyMap<string, string>;
}

let latest = new Map<string, KnownLine>();

/** A line is one printed row of one slip, whoever has typed or read it. */
export const lineKeyOf = memoizeByObject(({ source }: Pick<PurchaseTargetRevision, "source">): string =>
  JSON.stringify([source.purchaseOperationId, source.captureId, source.printedLineIndex]),
);

/** A purchase among those of its line. */
interface Node {
  readonly purchase: PurchaseTargetRevision;
  readonly base: Node | undefined;
  /** How often the line was stocked anew after an undo. */
  readonly generation: number;
  /** How many it builds on. */
  readonly depth: number;
  /** Its place in the household's order: never before what it builds on. */
  readonly place: readonly [isPending: number, order: number];
}

const AWAITED = "The purchase that this one changes isn't here.";
const CIRCULAR = "Saved purchases refer to each other in a circle.";
const OTHER_READING = "This slip was stocked from another reading of it.";
const OTHER_FOOD = "Somebody else had stocked this line as something else.";

function settleLine(
  purchases: readonly PurchaseTargetRevision[],
  reading: string,
): Omit<KnownLine, "purchases" | "reading"> {
  const objections = new Map<string, string>();
  const nodes = linkNodes(purchases, objections).sort(compareNodes);
  // Within a generation, the food that came first is what was bought.
  const foods = new Map<number, string>();
  const fitting = new Set<Node>();
  for (const node of nodes) {
    const { base, generation, purchase } = node;
    const food = identify(purchase);
    const isStock = purchase.action === "stock-target";
    if (readingOf(purchase.source.itemId) !== reading) {
      objections.set(purchase.id, OTHER_READING);
      continue;
    }
    if ((base && !fitting.has(base)) || (isStock && (foods.get(generation) ?? food) !== food)) {
      objections.set(purchase.id, OTHER_FOOD);
      continue;
    }
    if (isStock) foods.set(generation, food);
    fitting.add(node);
  }
  const newest = Math.max(...[...fitting].map(({ generation }) => generation));
  const current = [...fitting].filter(({ generation }) => generation === newest).map(({ purchase }) => purchase);
  const undone = current.findLast(({ action }) => action === "undo-target");
  const inForce = undone ?? current.at(-1);
  return {
    inForce,
    objections,
    rows: buildLineRows(
      nodes.map(({ purchase }) => purchase),
      inForce,
    ),
  };
}

function identify({ facts }: PurchaseTargetRevision): string {
  return JSON.stringify([facts.inventoryClass, facts.ingredientId ?? facts.supplyId, facts.unit]);
}

/** The purchases, each with what it builds on. One whose own isn't here is left out. */
function linkNodes(purchases: readonly PurchaseTargetRevision[], objections: Map<string, string>): Node[] {
  const byId = new Map(purchases.map((purchase) => [purchase.id, purchase]));
  const nodes = new Map<string, Node>();
  for (const start of purchases) {
    const path: PurchaseTargetRevision[] = [];
    const seen = new Set<string>();
    let next: PurchaseTargetRevision | undefined = start;
    let objection: string | undefined;
    while (next && !nodes.has(next.id)) {
      if (objections.has(next.id) || seen.has(next.id)) {
        objection = objections.get(next.id) ?? CIRCULAR;
        break;
      }
      seen.add(next.id);
      path.push(next);
      const observesRevisionId: string | undefined = next.observesRevisionId;
      next = observesRevisionId === undefined ? undefined : byId.get(observesRevisionId);
      if (observesRevisionId !== undefined && !next) objection = AWAITED;
    }
    for (const purchase of path.reverse()) {
      if (objection) objections.set(purchase.id, objection);
      else nodes.set(purchase.id, toNode(purchase, nodes.get(purchase.observesRevisionId ?? "")));
    }
  }
  return [...nodes.values()];
}

function toNode(purchase: PurchaseTargetRevision, base: Node | undefined): Node {
  const { canonicalOrder, localOrder, action } = purchase;
  const isRestock = action === "stock-target" && base?.purchase.action === "undo-target";
  const own = canonicalOrder === undefined ? ([1, localOrder] as const) : ([0, canonicalOrder] as const);
  return {
    purchase,
    base,
    generation: (base?.generation ?? 0) + Number(isRestock),
    depth: (base?.depth ?? 0) + 1,
    place: base && comparePlaces(base.place, own) > 0 ? base.place : own,
  };
}

function comparePlaces(a: Node["place"], b: Node["place"]): number {
  return a[0] - b[0] || a[1] - b[1];
}

function compareNodes(a: Node, b: Node): number {
  return (
    comparePlaces(a.place, b.place) ||
    a.depth - b.depth ||
    compareCodeUnits(a.purchase.originDeviceId, b.purchase.originDeviceId) ||
    compareCodeUnits(a.purchase.id, b.purchase.id)
  );
}
