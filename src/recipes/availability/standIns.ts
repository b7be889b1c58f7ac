import { roundTo } from "../../base/numbers";
import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";
import { getIngredientStockUnit } from "../../catalogue/purchase/stockUnits";
import { convertCountRequirement } from "../../catalogue/units/countRequirements";
import { isEnough } from "../../catalogue/units/enough";
import { isPantryItemAlwaysInStock } from "../../pantry/alwaysInStock";
import type { PantryItem } from "../../pantry/pantryRecords";
import type { Requirement } from "./requirements";
import { findFruit, listSameFoods } from "./sourceFoods";
import { convertRequirement, readItemStock } from "./stockComparison";

interface StandIn {
  /** Absent where no pantry lists it. */
  readonly item: PantryItem | undefined;
  /** What is needed of it. */
  readonly requirement: Requirement;
}

type AvailableItems = ReadonlyMap<string, PantryItem>;

/**
 * What a cook takes without a second thought where an ingredient isn't there: the same food under another name, or
 * what it is made from. Where that is missing too, it is what the cook buys.
 */
export function findStandIn(requirement: Requirement, available: AvailableItems): StandIn | undefined {
  return (
    dissolveCube(requirement, available) ?? squeezeFruit(requirement, available) ?? takeSame(requirement, available)
  );
}

export function isInStock(item: PantryItem | undefined): item is PantryItem {
  return item !== undefined && (isPantryItemAlwaysInStock(item) || readItemStock(item).quantity > 0);
}

/** Whether the item alone does for a requirement. */
export function hasEnough(item: PantryItem, requirement: Requirement): boolean {
  const { isPresence, isPackaged } = requirement;
  if (isPresence || isPantryItemAlwaysInStock(item)) return true;
  const { quantity, unit } = readItemStock(item);
  const needed = convertRequirement(requirement, unit);
  return needed.ok && isEnough(quantity, needed.quantity, unit, isPackaged);
}

/** What is in stock of the kinds that a general name stands for: the first that does, else the one that there is most of. */
export function findKind(requirement: Requirement, available: AvailableItems): PantryItem | undefined {
  const kinds = requirement.kinds.flatMap((id) => available.get(id) ?? []).filter(isInStock);
  return kinds.find((item) => hasEnough(item, requirement)) ?? sortByStock(kinds)[0];
}

function sortByStock(items: readonly PantryItem[]): PantryItem[] {
  return [...items].sort((a, b) => readItemStock(b).quantity - readItemStock(a).quantity);
}

/** The one that there is most of. */
function takeSame(requirement: Requirement, available: AvailableItems): StandIn | undefined {
  const ids = listSameFoods(requirement.ingredientId);
  const listed = ids.flatMap((id) => available.get(id) ?? []);
  const stocked = sortByStock(listed.filter(isInStock));
  const id = (stocked[0] ?? listed[0])?.id ?? ids[0];
  return id === undefined ? undefined : serveWith(id, requirement, available);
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
  const cubeId = [requirement.ingredientId ?? "", ...requirement.kinds]
    .flatMap((id) => STOCK_CUBES.get(id) ?? [])
    .find((id) => isInStock(available.get(id)));
  if (!cubeId) return undefined;
  const needed = replace(requirement, { ingredientId: cubeId, unit: "gram" }, STOCK_ML_PER_GRAM, "ml");
  return needed && serveWith(cubeId, needed, available);
}

/** Juice and zest come out of the fruit, where the catalogue knows how much one gives. */
function squeezeFruit(requirement: Requirement, available: AvailableItems): StandIn | undefined {
  const { name, part, unit, ingredientId } = requirement;
  const fruit = findFruit(name);
  if (!fruit) return undefined;
  const fruitId = fruit.ingredientId;
  // Juice measured by the spoon is bought in bottles.
  const isFruitBought = part === "zest" || unit === "each";
  if (!isFruitBought && !isInStock(available.get(fruitId))) return undefined;
  const context = `${part} of 1 ${fruit.ingredientName}`;
  const ofOne = convertCountRequirement({ quantity: 1, sourceUnit: "each", ingredientId, context });
  if (!ofOne.ok) return undefined;
  const needed = replace(requirement, { ingredientId: fruitId, unit: "each" }, ofOne.quantity, ofOne.unit);
  return needed && serveWith(fruitId, needed, available);
}

/** So much of a food as makes what is needed, when one unit of it makes so much. */
function replace(
  requirement: Requirement,
  food: Pick<Requirement, "ingredientId" | "unit">,
  madeByOne: number,
  unit: string,
): Requirement | undefined {
  if (requirement.isPresence) return requirement;
  const needed = convertRequirement(requirement, unit);
  if (!needed.ok) return undefined;
  const amount = roundTo(needed.quantity / madeByOne, 2);
  return { ...requirement, ...food, quantity: amount, amount, line: "" };
}

/** What has to be bought goes by its own name, what is there serves under the name that the recipe gives. */
function serveWith(id: string, requirement: Requirement, available: AvailableItems): StandIn {
  const item = available.get(id);
  const food = isInStock(item) ? undefined : findConnectedMilIngredientById(id);
  const bought = food && { name: food.ingredientName, ingredientId: id, stockUnit: getIngredientStockUnit(food) };
  return { item, requirement: { ...requirement, ...bought } };
}
