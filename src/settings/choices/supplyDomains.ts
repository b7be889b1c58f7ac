/** The two kinds of household supplies, and the orders in which a list of them can stand. */
export const SUPPLY_INVENTORY_DOMAINS = ["kitchen-consumable", "other"] as const;
export type SupplyInventoryDomain = (typeof SUPPLY_INVENTORY_DOMAINS)[number];

export const SUPPLY_SORT_MODES = [
  "name-ascending",
  "name-descending",
  "category-ascending",
  "recently-updated",
] as const;
