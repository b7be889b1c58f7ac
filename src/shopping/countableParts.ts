import { roundTo } from "../base/numbers";
import { resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { findIngredientPartSize } from "../catalogue/units/partSizes";
import { getMeasurementUnit, resolveMeasurementUnit } from "../catalogue/units/unitRegistry";
import { formatCompactQuantityText } from "./compactQuantity";
import { findShoppedItem } from "./shoppedItem";

interface WeighedNeed {
  readonly ingredientId?: string | undefined;
  readonly name: string;
  readonly quantity: number;
  readonly unit: string;
  /** What is written about it: it says which parts are meant, and may say how many. */
  readonly context: string;
}

/**
 * A weight as the pieces that people take from the shelf: "Needed: 2 large (~300 g)" of onions. What comes in packages
 * is counted only where the recipe counts it: 40 g of parmesan are no piece and a third.
 */
export function buildCountablePartLabel(need: WeighedNeed): string | undefined {
  const { name, quantity: weight, unit, context } = need;
  if (resolveMeasurementUnit(unit) !== "gram" || !(weight > 0)) return undefined;
  const words = `${name}\n${context.replace(CUT_INTO, "").replace(REMARK, " ")}`.toLowerCase().split(/[^\p{L}\p{N}]+/u);
  const named = words.map((word) => PARTS.get(word)).find((part) => part !== undefined);
  const namedGrams = named && findPartWeight(need, named.one);
  const grams = namedGrams ?? findPartWeight(need, "each");
  const count =
    grams && (readCount(weight, grams, context) ?? ((namedGrams || isSoldLoose(need)) && countParts(weight, grams)));
  if (!count) return undefined;
  return nameParts(count, (namedGrams && named) || MEDIUM, need);
}

/**
 * The same for what plans need, whose recipes may have asked for a weight: only whole pieces, of the size that fits. A
 * medium apple is smaller than one of which nothing is said.
 */
export function buildWholePartLabel(need: Omit<WeighedNeed, "context">): string | undefined {
  if (resolveMeasurementUnit(need.unit) !== "gram" || !isSoldLoose(need)) return undefined;
  const counts = ["each", "medium"].map((part) => need.quantity / (findPartWeight(need, part) ?? 0));
  const count = counts.find((one) => isWhole(one) && one < MOST_COUNTED + 1);
  return count === undefined ? undefined : nameParts(String(Math.round(count)), MEDIUM, need);
}

function nameParts(count: string, { one, many }: Part, { quantity, unit }: Pick<WeighedNeed, "quantity" | "unit">) {
  const about = quantity < 1 ? "" : ` (~${formatCompactQuantityText(quantity, unit)})`;
  return `Needed: ${count} ${count === "1" ? one : many}${about}`;
}

function isSoldLoose(need: Pick<WeighedNeed, "ingredientId" | "name">): boolean {
  const item = findShoppedItem(need, []);
  return item !== undefined && resolvePurchaseRule(item).method === "loose-by-weight";
}

function findPartWeight(
  { ingredientId, name }: Pick<WeighedNeed, "ingredientId" | "name">,
  part: string,
): number | undefined {
  const size = (ingredientId && findIngredientPartSize(ingredientId, part)) || findIngredientPartSize(name, part);
  return size?.gramsPerPart;
}

/** "1 lime, cut into wedges": how it is cut says nothing of what is bought. */
const CUT_INTO = / in(?:to)? [^,;()\n]*/gi;
/** Remarks name a part only where they count it, or say how large it is: "garlic, 3 cloves". */
const REMARK = /[,;(](?! ?(?:small|medium|large)\b)[^\d\n]*/gi;

/** A number, or two as a range, before a word. */
const COUNT = /(?<![\d.])(\d{1,6}(?:\.\d{1,6})?)(?: {0,3}(?:-|to) {0,3}(\d{1,6}(?:\.\d{1,6})?))? (\p{L}{1,30})/u;

/** The count that is written, when it fits the weight: it doesn't at other servings. */
function readCount(weight: number, grams: number, context: string): string | undefined {
  const [, first, last = first, word] = COUNT.exec(context) ?? [];
  // Two bay leaves are 0.4 g, and nobody is told of less than half a gram.
  const tolerance = Math.max(grams * 0.25, weight * 0.08, 0.11);
  const isMeasured = (getMeasurementUnit(word)?.family ?? "count") !== "count";
  if (!first || isMeasured || Math.abs(Number(last) * grams - weight) > tolerance) return undefined;
  return first === last ? first : `${first}-${last}`;
}

/** Half a cabbage and 400 peanuts are better weighed. */
const MOST_COUNTED = 12;

function countParts(weight: number, grams: number): string | undefined {
  const count = weight / grams;
  if (Math.round(count) < 1 || (count < 1 && !isWhole(count)) || count > MOST_COUNTED) return undefined;
  return isWhole(count) ? String(Math.round(count)) : `about ${roundTo(count, 1)}`;
}

const isWhole = (count: number) => count > 0.5 && Math.abs(count - Math.round(count)) <= 0.08;

interface Part {
  readonly one: string;
  readonly many: string;
}

/** A piece of which nothing more is said. */
const MEDIUM: Part = { one: "medium", many: "medium" };

const PARTS = new Map<string, Part>(
  [
    ["small", "small"],
    ["medium", "medium"],
    ["large", "large"],
    ["leaf", "leaves"],
    ...[
      ...["wedge", "sleeve", "head", "stalk", "rib", "sprig", "bunch", "breast", "thigh", "drumstick", "wing", "leg"],
      ...["fillet", "steak", "chop", "sausage", "rasher", "clove", "bulb", "ear", "cob"],
    ].map((one) => [one, `${one}s`]),
  ].flatMap(([one = "", many = ""]) => [one, many].map((word) => [word, { one, many }] as const)),
);
