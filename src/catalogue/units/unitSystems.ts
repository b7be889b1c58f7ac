/** How a household sees amounts: as written, or in grams with millilitres, ounces, or cups and spoons. */
export const UNIT_SYSTEMS = ["metric", "imperial", "original", "standard"] as const;
export type UnitSystem = (typeof UNIT_SYSTEMS)[number];
