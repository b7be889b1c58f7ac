import { fingerprintCanonicalValue } from "../../base/fingerprint";
import { groupBy } from "../../base/groups";
import { stringifyCanonicalJson } from "../../base/json";
import { getPlanningSourceKey, isValidPlanningSource, readPlanningSources } from "../../plans/planGuards";
import type { DismissedPlanningSource, PlanningSource, RecipeOccasion } from "../../plans/planRecords";
import type { ShoppingListItem } from "../../shopping/shoppingRecords";
import type { ShoppingTrip } from "../../shopping/tripRecords";
import type { AutomaticShoppingTrip } from "../receiptRecords";

/** Trips, each with what the history and its task know of it. */
export interface TripHalves {
  readonly trips: readonly ShoppingTrip[];
  readonly tasks: readonly AutomaticShoppingTrip[];
}

/** That a row of the list was bought on a trip. */
interface BoughtRow {
  readonly tripId: string;
  readonly rowId: string;
  readonly boughtAt: number;
  /** The needs of plans that it was bought for. */
  readonly sources: readonly PlanningSource[];
  /** Whether the row still is what was bought. */
  readonly isSame: (row: ShoppingListItem) => boolean;
}

/**
 * What the list and the plans lose with deleted trips: rows that were bought on them, unless they were changed since or
 * another trip bought them as well, and the needs of plans. How the list looks without these follows from the plans.
 */
export function letGoOfBoughtRows(
  deleted: TripHalves,
  kept: TripHalves,
  rows: readonly ShoppingListItem[],
  plans: readonly RecipeOccasion[],
): { readonly rows: readonly ShoppingListItem[]; readonly dismissed: ReadonlyMap<string, DismissedPlanningSource[]> } {
  const bought = groupBy(listBoughtRows(deleted), ({ rowId }) => rowId);
  const dismissed = new Map<string, DismissedPlanningSource[]>();
  if (bought.size === 0) return { rows, dismissed };
  const others = groupBy(listBoughtRows(kept), ({ rowId }) => rowId);
  const plansById = new Map(plans.map((plan) => [plan.id, plan]));
  const isElsewhere = (rowId: string, source?: PlanningSource) =>
    (others.get(rowId) ?? []).some(
      ({ sources }) => sources.length === 0 || (source && sources.some((other) => isSameSource(other, source))),
    );

  const dismiss = ({ tripId, boughtAt }: BoughtRow, source: PlanningSource) => {
    const plan = plansById.get(source.occasionId);
    if (!plan || !isLinkedSince(plan, boughtAt) || !isPlanned(plan, source)) return;
    const own = dismissed.get(plan.id) ?? [];
    const isKnown = [...(plan.shoppingLink?.dismissedSources ?? []), ...own].some(
      (one) => one.tripId === tripId && isSameSource(one.source, source),
    );
    if (!isKnown) dismissed.set(plan.id, [...own, { tripId, source }]);
  };

  const present = new Set(rows.map(({ id }) => id));
  const left = rows.filter((row) => {
    const own = bought.get(row.id);
    if (!own || isElsewhere(row.id)) return true;
    const needs = sourcesOf(row);
    if (needs.length === 0) {
      return !(row.checked && own.some(({ sources, isSame }) => sources.length === 0 && isSame(row)));
    }
    for (const need of needs) {
      if (isElsewhere(row.id, need)) continue;
      const plan = plansById.get(need.occasionId);
      const purchase = own.find(
        ({ sources, boughtAt }) =>
          plan && isLinkedSince(plan, boughtAt) && sources.some((source) => isSameNeed(source, need)),
      );
      if (purchase) dismiss(purchase, need);
    }
    return true;
  });
  for (const purchase of [...bought.values()].flat()) {
    if (present.has(purchase.rowId) || isElsewhere(purchase.rowId)) continue;
    for (const source of purchase.sources) {
      const plan = plansById.get(source.occasionId);
      const isUnchanged = plan !== undefined && Date.parse(plan.updatedAt) <= purchase.boughtAt;
      if (isUnchanged && !isElsewhere(purchase.rowId, source)) dismiss(purchase, source);
    }
  }
  return { rows: left.length === rows.length ? rows : left, dismissed };
}

function listBoughtRows({ trips, tasks }: TripHalves): readonly BoughtRow[] {
  const ofTrips = trips.flatMap(({ id: tripId, items }) =>
    items.flatMap((item): BoughtRow[] => {
      const { sourceShoppingItemId: rowId, sourceShoppingItemFingerprint: fingerprint, planningSources = [] } = item;
      if (!rowId) return [];
      const isSame = (row: ShoppingListItem) => fingerprint === fingerprintCanonicalValue(row);
      return [{ tripId, rowId, boughtAt: Date.parse(item.checkedAt ?? ""), sources: planningSources, isSame }];
    }),
  );
  const ofTasks = tasks.flatMap(({ id: tripId, createdAt, shoppingItems = [] }) =>
    shoppingItems.flatMap((copy): BoughtRow[] => {
      if (!copy.checked) return [];
      const text = stringifyCanonicalJson(copy);
      const isSame = (row: ShoppingListItem) => stringifyCanonicalJson(row) === text;
      return [{ tripId, rowId: copy.id, boughtAt: Date.parse(createdAt), sources: sourcesOf(copy), isSame }];
    }),
  );
  return [...ofTrips, ...ofTasks];
}

/** A product that somebody chose for a planned recipe names the plan only among its reasons. */
function sourcesOf({ sources = [], ingredientId, name, ...row }: ShoppingListItem): readonly PlanningSource[] {
  const planningSources = readPlanningSources(row.planningSources);
  if (planningSources?.length) return planningSources;
  return sources.flatMap((source): PlanningSource[] => {
    const { neededDisplayLabel: _label, occasionId = "", occasionItemId = "", ...need } = source;
    const planned = { ...need, kind: "recipe" as const, occasionId, occasionItemId };
    const occasionName = source.occasionName ?? "Planned meal";
    const made = { ...planned, occasionName, ...(ingredientId && { ingredientId }), ingredientName: name };
    return isValidPlanningSource(made) ? [made] : [];
  });
}

const isSameSource = (a: PlanningSource, b: PlanningSource) => getPlanningSourceKey(a) === getPlanningSourceKey(b);
const isSameNeed = (a: PlanningSource, b: PlanningSource) =>
  isSameSource(a, b) && a.neededQuantity === b.neededQuantity;

/** A plan that was linked anew after the purchase asks for all of it again. */
function isLinkedSince({ shoppingLink: link, isArchived }: RecipeOccasion, boughtAt: number): boolean {
  return link?.active === true && !isArchived && Date.parse(link.linkedAt ?? link.updatedAt) <= boughtAt;
}

function isPlanned({ items, ingredientItems = [] }: RecipeOccasion, source: PlanningSource): boolean {
  const { kind, occasionItemId, ingredientId, recipeId } = source;
  return kind === "ingredient"
    ? ingredientItems.some((one) => one.id === occasionItemId && one.ingredientId === ingredientId && !one.consumedAt)
    : items.some((one) => one.id === occasionItemId && one.recipeId === recipeId);
}
