import { roundTo } from "../base/numbers";
import { resolveConnectedMilIngredientIdentity } from "../catalogue/identity/lookup";
import { convertCountRequirement } from "../catalogue/units/countRequirements";
import type { PantryItem } from "../pantry/pantryRecords";
import { isPantryItemAlwaysInStock } from "./pantryMatching";
import type { Requirement } from "./requirements";
import { convertRequirement, readItemStock } from "./stockComparison";

export interface StandIn {
  readonly item: PantryItem;
  /** What is needed of the item. */
  readonly requirement: Requirement;
}

type AvailableItems = ReadonlyMap<string, PantryItem>;

/**
 * What a cook takes without a second thought where an ingredient isn't there: the same food under another name, or
 * what it is made from.
 */
export function findStandIn(requirement: Requirement, available: AvailableItems): StandIn | undefined {
  return (
    dissolveCube(requirement, available) ?? squeezeFruit(requirement, available) ?? takeSame(requirement, available)
  );
}

export function isInStock(item: PantryItem | undefined): item is PantryItem {
  return item !== undefined && (isPantryItemAlwaysInStock(item) || readItemStock(item).quantity > 0);
}

/** Plain, large and free range. */
const HEN_EGGS = ["ING-000459", "ING-000728", "ING-000505"];
const EGG_WHITE_AND_YOLK = ["ING-001646", "ING-001647"];
/** Fine and in flakes. */
const SALTS = ["ING-001444", "ING-000695"];

const SAME_FOOD = new Map(
  [
    { ids: [...HEN_EGGS, ...EGG_WHITE_AND_YOLK], servedBy: HEN_EGGS },
    { ids: SALTS, servedBy: SALTS },
  ].flatMap(({ ids, servedBy }) => ids.map((id) => [id, servedBy] as const)),
);

/** The one that there is most of; with none of them, the first, which is the one to buy. */
function takeSame(requirement: Requirement, available: AvailableItems): StandIn | undefined {
  const listed = SAME_FOOD.get(requirement.ingredientId ?? "")?.flatMap((id) => available.get(id) ?? []) ?? [];
  const stocked = listed.filter(isInStock).sort((a, b) => readItemStock(b).quantity - readItemStock(a).quantity);
  const item = stocked[0] ?? listed[0];
  return item && { item, requirement };
}

/** Chicken, vegetable, beef, fish and lamb stock, with their cubes. */
const STOCK_CUBES = new Map([
  ["ING-000282", "ING-002965"],
  ["ING-001380", "ING-002967"],
  ["ING-000087", "ING-002966"],
  ["ING-002957", "ING-002968"],
  ["ING-002958", "ING-002969"],
]);
/** A cube of 10 g makes half a litre. */
const STOCK_ML_PER_GRAM = 50;

function dissolveCube(requirement: Requirement, available: AvailableItems): StandIn | undefined {
  const cube = available.get(STOCK_CUBES.get(requirement.ingredientId ?? "") ?? "");
  return isInStock(cube) ? replace(requirement, cube, "ml", STOCK_ML_PER_GRAM, "gram") : undefined;
}

/** Juice and zest come out of the fruit, where the catalogue knows how much one gives. */
function squeezeFruit(requirement: Requirement, available: AvailableItems): StandIn | undefined {
  const [, name = "", part] = /^(.+) (Juice|Zest)$/.exec(requirement.name) ?? [];
  const fruit = part && available.get(resolveConnectedMilIngredientIdentity(name)?.ingredientId ?? "");
  if (!fruit || !isInStock(fruit)) return undefined;
  const ofOne = convertCountRequirement({
    quantity: 1,
    sourceUnit: "each",
    ingredientId: requirement.ingredientId,
    context: `${part} of 1 ${name}`,
  });
  return ofOne.ok ? replace(requirement, fruit, ofOne.unit, ofOne.quantity, "each") : undefined;
}

/** So much of an item as makes what is needed, when one of it makes so many units. */
function replace(
  requirement: Requirement,
  item: PantryItem,
  unit: string,
  madeByOne: number,
  itemUnit: string,
): StandIn | undefined {
  if (requirement.isPresence) return { item, requirement };
  const needed = convertRequirement(requirement, unit);
  if (!needed.ok) return undefined;
  const amount = roundTo(needed.quantity / madeByOne, 2);
  const ofItem = { ingredientId: item.id, quantity: amount, amount, unit: itemUnit, line: "" };
  return { item, requirement: { ...requirement, ...ofItem } };
}
