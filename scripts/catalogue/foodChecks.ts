import { groupBy } from "../../src/base/groups";
import { stockUnitOf } from "../../src/catalogue/data/buildTables";
import type { Food, FoodMeasure, FoodPackage, FoodPiece } from "../../src/catalogue/data/readFoods";
import { isIngredientDescriptorWord, PACKAGE_WORDS } from "../../src/catalogue/identity/ingredientWords";
import { toConnectedMilInflectionKey } from "../../src/catalogue/identity/keys";
import { getMeasurementUnit, resolveMeasurementUnit } from "../../src/catalogue/units/unitRegistry";
import {
  KNOWN_SECTIONS,
  MEASURE_BOUNDS,
  PACKAGE_BOUNDS,
  PACKAGE_LABELS,
  PIECE_BOUNDS,
  PIECE_FORMS,
} from "./vocabulary";

/** The faults that one ingredient shows by itself. */
export function checkFood(food: Food): string[] {
  const { name, category, subcategory, packages, soldAs, measures, pieces, conflicts } = food;
  const section = `${category} / ${subcategory}`;
  const isStockedInMl = stockUnitOf(food) === "ml";
  const isKeptAsItIs = WITHOUT_PACKAGE.has(name);
  const faults = [
    (name.length < 3 || name.length > 32) && `"${name}" has fewer than 3 or more than 32 letters`,
    !isTitleCase(name) && `"${name}" is not in title case`,
    !KNOWN_SECTIONS.has(section) && `no such section: ${section}`,
    ...(soldAs ? [...packages, soldAs] : packages).flatMap(checkPackage),
    ...packages.map(
      ({ label, size, unit }) =>
        unit === "gram" && size < SMALLEST_PACKAGE && `write "sold as ${size} g ${label}" below ${SMALLEST_PACKAGE} g`,
    ),
    ...findRepeats(packages, ({ label, priority }) => `${label} ${priority}`).map(
      ({ label }) => `two sizes of "${label}" are equally usual`,
    ),
    ...measures.map(checkMeasure),
    ...findRepeats(measures, ({ form }) => form).map(({ form }) => `two measures are "${form}"`),
    ...pieces.flatMap(checkPiece),
    ...findRepeats(pieces, ({ form }) => resolveMeasurementUnit(form) ?? form).map(
      ({ form }) => !TWO_WORDS_FOR_A_TIN.has(name) && `"${form}" and another piece are one unit, so neither counts`,
    ),
    measures.length + pieces.length === 0 &&
      !isKeptAsItIs &&
      "neither a measure nor the weight of a piece: no recipe could count on it",
    POURED.test(name) && !SPOONED.test(name) && !isStockedInMl && `"${name}" is poured, so its package is in ml`,
    isStockedInMl &&
      !isKeptAsItIs &&
      !measures.some(({ unit }) => unit === "gram") &&
      `"${name}" needs the weight of a cup`,
    ...conflicts.map(({ text }) => checkConflict(name, text)),
  ];
  return faults.filter((fault) => fault !== false);
}

/** A longer form of the name hides the ingredient in every recipe line that holds its words, in whatever order. */
function checkConflict(name: string, term: string): string | false {
  const [nameWords, termWords] = [name, term].map((text) => toConnectedMilInflectionKey(text).split(" "));
  const added = termWords!.filter((word) => !nameWords!.includes(word));
  if (!nameWords!.every((word) => termWords!.includes(word))) return false;
  const common = added.find((word) => isIngredientDescriptorWord(word) || PACKAGE_WORDS.includes(word));
  return common !== undefined && `not "${term}": it would hide "${name}, ${common}" in recipes`;
}

function checkPackage({ label, size, unit }: FoodPackage): (string | false)[] {
  const [least, most] = PACKAGE_BOUNDS[unit];
  return [
    !PACKAGE_LABELS.has(label) && `"${label}" is no package word`,
    (size < least || size > most) && `a ${label} of ${size} ${unit}: use ${least} to ${most} ${unit}`,
  ];
}

function checkMeasure({ form, amounts }: FoodMeasure): string | false {
  const fits = amounts.every((amount, index) => amount === undefined || isWithin(amount, MEASURE_BOUNDS[index]!));
  return !fits && `no cup or spoon (${form}) holds ${amounts.filter((amount) => amount !== undefined).join("/")}`;
}

function checkPiece({ form, weight, sizes }: FoodPiece): (string | false)[] {
  return [
    !PIECE_FORMS.has(form) && getMeasurementUnit(form)?.family !== "count" && `"${form}" is no piece`,
    ![weight, ...sizes].every((value) => isWithin(value, PIECE_BOUNDS)) && `no ${form} weighs ${weight} g`,
  ];
}

/** What is poured is stocked in ml; its weight per cup lets weighed amounts convert. */
const POURED = /\b(water|milk|cream|oil|vinegar|juice|stock|broth|wine|(soy|fish|oyster|hot|worcestershire) sauce)$/i;
const SPOONED = /\b((ice|sour|clotted|whipped) cream|condensed milk)$/i;

/** Grams. Pinches of saffron are named by shops, but no shopping list rounds to them. */
const SMALLEST_PACKAGE = 10;

/** Ingredients whose weights for "can" and "tin" are both kept. */
const TWO_WORDS_FOR_A_TIN = new Set(["Chickpeas", "Chopped Tomato"]);

/** Ingredients that are kept without a package in their own unit. */
export const WITHOUT_PACKAGE: ReadonlySet<string> = new Set(["Baby Gem Lettuce", "Beef Broth"]);

const SMALL_WORDS = new Set("a al and au con de des di du el in la le of on the to with".split(" "));

function isTitleCase(name: string): boolean {
  return name
    .split(/[ -]/)
    .every((word, index) => /^[("']*[\p{Lu}\d]/u.test(word) || (index > 0 && SMALL_WORDS.has(word)));
}

function isWithin(value: number, [least, most]: readonly [number, number]): boolean {
  return value >= least && value <= most;
}

function findRepeats<T>(values: readonly T[], keyOf: (value: T) => string): T[] {
  return [...groupBy(values, keyOf).values()].flatMap((group) => group.slice(1));
}
