import { groupBy } from "../../src/base/groups";
import type { Food } from "../../src/catalogue/data/readFoods";
import { getMeasurementUnit, resolveMeasurementUnit } from "../../src/catalogue/units/unitRegistry";
import {
  KNOWN_SECTIONS,
  MEASURE_BOUNDS,
  PACKAGE_BOUNDS,
  PACKAGE_LABELS,
  PIECE_BOUNDS,
  PIECE_FORMS,
} from "./vocabulary";

/** Faults that one ingredient shows by itself. */
export const FOOD_CHECKS: readonly ((food: Food) => string[])[] = [
  ({ name }) => (name.length < 3 || name.length > 32 ? [`"${name}" has fewer than 3 or more than 32 letters`] : []),
  ({ name }) => (isTitleCase(name) ? [] : [`"${name}" is not in title case`]),
  ({ category, subcategory }) =>
    KNOWN_SECTIONS.has(`${category} / ${subcategory}`) ? [] : [`no such section: ${category} / ${subcategory}`],
  ({ packages, soldAs }) =>
    [...packages, ...(soldAs ? [soldAs] : [])].flatMap(({ label, size, unit }) => [
      ...(PACKAGE_LABELS.has(label) ? [] : [`"${label}" is no package word`]),
      ...(isWithin(size, PACKAGE_BOUNDS[unit]) ? [] : [`a ${label} of ${size} ${unit}: use ${boundsText(unit)}`]),
    ]),
  ({ packages }) =>
    findRepeats(packages, ({ label, priority }) => `${label} ${priority}`).map(
      ({ label }) => `two sizes of "${label}" are equally usual`,
    ),
  ({ measures }) =>
    measures.flatMap(({ amounts, form }) =>
      amounts.some((amount, index) => amount !== undefined && !isWithin(amount, MEASURE_BOUNDS[index]!))
        ? [`no cup or spoon (${form}) holds ${amounts.filter((amount) => amount !== undefined).join("/")}`]
        : [],
    ),
  ({ measures }) => findRepeats(measures, ({ form }) => form).map(({ form }) => `two measures are "${form}"`),
  ({ pieces }) =>
    pieces.flatMap(({ form, weight, sizes }) => [
      ...(isPieceForm(form) ? [] : [`"${form}" is no piece`]),
      ...([weight, ...sizes].every((value) => isWithin(value, PIECE_BOUNDS)) ? [] : [`no ${form} weighs ${weight} g`]),
    ]),
  ({ pieces, name }) =>
    TWO_WORDS_FOR_A_TIN.has(name)
      ? []
      : findRepeats(pieces, ({ form }) => resolveMeasurementUnit(form) ?? form).map(
          ({ form }) => `"${form}" and another piece are one unit, so neither counts`,
        ),
  (food) =>
    food.measures.length + food.pieces.length > 0 || WITHOUT_PACKAGE.has(food.name)
      ? []
      : ["neither a measure nor the weight of a piece: no recipe could count on it"],
];

/** Ingredients whose weights for "can" and "tin" are both kept. */
const TWO_WORDS_FOR_A_TIN = new Set(["Chickpeas", "Chopped Tomato"]);

/** Ingredients that are kept without a package in their own unit. */
export const WITHOUT_PACKAGE: ReadonlySet<string> = new Set(["Baby Gem Lettuce", "Beef Broth"]);

const SMALL_WORDS = new Set("a al and con de des di du in la le of on the to with".split(" "));

function isTitleCase(name: string): boolean {
  return name
    .split(/[ -]/)
    .every((word, index) => /^[("']*[\p{Lu}\d]/u.test(word) || (index > 0 && SMALL_WORDS.has(word)));
}

function isWithin(value: number, [least, most]: readonly [number, number]): boolean {
  return value >= least && value <= most;
}

function boundsText(unit: keyof typeof PACKAGE_BOUNDS): string {
  const [least, most] = PACKAGE_BOUNDS[unit];
  return least === most ? `${least} ${unit}` : `${least} to ${most} ${unit}`;
}

function isPieceForm(form: string): boolean {
  return PIECE_FORMS.has(form) || getMeasurementUnit(form)?.family === "count";
}

function findRepeats<T>(values: readonly T[], keyOf: (value: T) => string): T[] {
  return [...groupBy(values, keyOf).values()].flatMap((group) => group.slice(1));
}
