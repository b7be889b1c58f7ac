/** The sizes of the spoon and cup that recipes mean. The cup is the metric one; "breakfast cup" is the smaller. */
export const KITCHEN_MEASURE_SIZES = { teaspoonMl: 5, tablespoonMl: 15, cupMl: 250 } as const;

export interface CulinaryMeasure {
  readonly unit: string;
  readonly ml: number;
  /** How the value was reached. */
  readonly basis: string;
  readonly status: "PROVENDI_BASELINE";
}

const CULINARY_ROWS = [
  ["drop", 1, "drop, drops", "averaged drop values, raised to the smallest culinary amount, 1 ml"],
  ["dash", 1, "dash, dashes", "average of 1/8 teaspoon (0.625 ml) and 0.5 ml, rounded"],
  ["pinch", 1, "pinch, pinches", "average of 1/16 teaspoon (0.3125 ml) and a herb pinch of 1 ml, rounded"],
  ["smidgen", 1, "smidgen, smidgens", "half a pinch, raised to 1 ml"],
  ["speck", 1, "speck, specks", "1/100 teaspoon, raised to 1 ml"],
  ["splash", 8, "splash, splashes", "average of 1 to 2 teaspoons, rounded"],
  ["drizzle", 23, "drizzle, drizzles", "average of 1 to 2 tablespoons, rounded"],
  ["dollop", 23, "dollop, dollops", "average of 1 to 2 tablespoons, rounded"],
  ["handful", 73, "handful, handfuls", "average of 1/4 and 1/3 of a 250 ml cup, rounded"],
] as const;

/** The small kitchen measures by unit name. */
export const CULINARY_MEASURES: ReadonlyMap<string, CulinaryMeasure> = new Map(
  CULINARY_ROWS.map(([unit, ml, , basis]) => [unit, { unit, ml, basis, status: "PROVENDI_BASELINE" }]),
);

export type UnitFamily = "mass" | "volume" | "length" | "count";

type MeasuredRow<Unit extends string = string> = readonly [unit: Unit, toBaseFactor: number, aliases: string];

const measured = <const Unit extends string>(rows: readonly MeasuredRow<Unit>[]) => rows;

/** In grams. Web pages also write the codes of trade, such as "GRM". Package sizes use the exact ounce and pound; everything else these rounded ones. */
const MASS_UNITS = measured([
  ["gram", 1, "g, gm, gms, gr, grm, gram, grams"],
  ["kilogram", 1000, "kg, kgm, kilogram, kilograms"],
  ["ounce", 28.3495, "oz, ounce, ounces"],
  ["pound", 453.592, "lb, lbs, pound, pounds"],
]);

/** In millilitres. */
const VOLUME_UNITS = measured([
  ["ml", 1, "ml, mlt, milliliter, milliliters, millilitre, millilitres"],
  ["litre", 1000, "l, ltr, liter, liters, litre, litres"],
  ["deciliter", 100, "dl, deciliter, deciliters, decilitre, decilitres"],
  ["teaspoon", 5, "tsp, tps, tsps, teaspoon, teaspoons, tea spoon, tea spoons"],
  ["dessertspoon", 10, "dessertspoon, dessertspoons, dessert spoon, dessert spoons, dstspn"],
  [
    "tablespoon",
    15,
    "tbs, tbp, tbsp, tbsps, tbl, tbls, tblsp, tblspn, tablespoon, tablespoons, table spoon, table spoons",
  ],
  ["australian tablespoon", 20, "australian tablespoon, australian tablespoons, australian tbsp, aus tbsp, au tbsp"],
  ["cup", KITCHEN_MEASURE_SIZES.cupMl, "cup, cups, c"],
  ["coffee cup", 73.9338, "coffee cup, coffee cups"],
  ["wine glass", 59.147, "wine glass, wine glasses"],
  ["teacup", 147.8675, "teacup, teacups, tea cup, tea cups"],
  ["breakfast cup", 236.588, "breakfast cup, breakfast cups"],
  ["tumbler", 295.735, "tumbler, tumblers"],
  ["pint", 473.176, "pt, pint, pints"],
  ["quart", 946.352, "qt, quart, quarts"],
  ["gallon", 3785.41, "gal, gallon, gallons"],
  ["scoop", 60, "scoop, scoops"],
  ...CULINARY_ROWS.map(([unit, ml, aliases]) => [unit, ml, aliases] as const),
  ["fluid ounce", 29.5735, "fl oz, fluid oz, fluid ounce, fluid ounces"],
]);

/** In millimetres. */
const LENGTH_UNITS = measured([
  ["millimeter", 1, "mm, millimeter, millimeters, millimetre, millimetres"],
  ["centimeter", 10, "cm, centimeter, centimeters, centimetre, centimetres"],
  ["inch", 25.4, "in, inch, inches"],
]);

// biome-ignore format: one word list reads better than 76 lines
const COUNT_UNITS = [
  "each", "glass", "small", "medium", "large", "ear", "cob", "piece", "sleeve", "fillet", "portion", "fish", "prawn",
  "shrimp", "tail", "claw", "cluster", "mussel", "oyster", "scallop", "tube", "tentacle", "steak", "patty", "rib",
  "chop", "cutlet", "shank", "quarter", "breast", "thigh", "drumstick", "wing", "leg", "sausage", "rasher", "meatball",
  "skewer", "egg", "whole bird", "sheet", "floret", "loaf", "cupcake", "biscuit", "schnitzel", "roll", "tenderloin",
  "cookie", "bulb", "pod", "bag", "box", "container", "block", "grating", "stick", "egg white", "egg yolk",
  "drained can", "jar/can", "clove", "slice", "knob", "cube", "bottle", "packet", "can", "jar", "leaf", "head",
  "wedge", "stalk", "spear", "sprig", "bunch",
] as const;

type CountUnit = (typeof COUNT_UNITS)[number];

/** Every other count unit is called by its name and its name with "s". */
const COUNT_ALIASES = new Map<CountUnit, string>([
  ["each", "each"],
  ["glass", "glass, glasses"],
  ["small", "small"],
  ["medium", "medium"],
  ["large", "large"],
  ["ear", "ear, ears, ear of corn, ears of corn"],
  ["cob", "cob, cobs, corn cob, corn cobs"],
  ["piece", "piece, pieces, pc, pcs"],
  ["fillet", "fillet, fillets, filet, filets"],
  ["portion", "portion, portions, serving, servings"],
  ["fish", "fish, fishes"],
  ["patty", "patty, patties"],
  ["quarter", "quarter, quarters, leg quarter, leg quarters"],
  ["whole bird", "whole bird, whole birds, bird, birds"],
  ["loaf", "loaf, loaves"],
  ["box", "box, boxes"],
  ["jar/can", "jar/can, jar or can, jar-can"],
  ["packet", "packet, packets, pack, packs, package, packages, pkg, pkgs, sachet, sachets"],
  ["can", "can, cans, tin, tins"],
  ["leaf", "leaf, leaves, leave"],
  ["bunch", "bunch, bunches"],
]);

/** The one name under which a unit is known throughout the system. */
export type UnitName = (typeof MASS_UNITS | typeof VOLUME_UNITS | typeof LENGTH_UNITS)[number][0] | CountUnit;

export interface MeasurementUnit {
  readonly unit: UnitName;
  readonly family: UnitFamily;
  /** Grams, millilitres or millimetres in one; 1 for counts, which have no base in common. */
  readonly toBaseFactor: number;
  readonly aliases: readonly string[];
}

function unitsOf(family: UnitFamily, rows: readonly MeasuredRow<UnitName>[]): MeasurementUnit[] {
  return rows.map(([unit, toBaseFactor, aliases]) => ({ unit, family, toBaseFactor, aliases: aliases.split(", ") }));
}

/** Every unit the system knows, by name and in a fixed order. */
export const MEASUREMENT_UNITS: ReadonlyMap<string, MeasurementUnit> = new Map(
  [
    ...unitsOf("mass", MASS_UNITS),
    ...unitsOf("volume", VOLUME_UNITS),
    ...unitsOf("length", LENGTH_UNITS),
    ...unitsOf(
      "count",
      COUNT_UNITS.map((unit) => [unit, 1, COUNT_ALIASES.get(unit) ?? `${unit}, ${unit}s`] as const),
    ),
  ].map((unit) => [unit.unit, unit]),
);
