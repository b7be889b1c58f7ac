import { memoizeByObject } from "../../base/memo";
import { resolveConnectedMilIngredientId } from "../../catalogue/catalogueData";
import type { BaseStockUnit } from "../../catalogue/catalogueRecords";
import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";
import { isCountUnitOrBlank } from "../../catalogue/units/displayNumbers";
import { expandIngredientLine } from "../../parsing/compoundLines";
import type { IngredientQuantity } from "../../parsing/parsedRecords";
import { getRowLine, hasPlainUnit, inferIngredientRequirementMode } from "../ingredients/ingredientRow";
import { namesPackage } from "../ingredients/packageQuantity";
import { parseRecipeQuantityValue, readPlainQuantity } from "../ingredients/recipeQuantity";
import { classifyRecipeIngredientRow, type IngredientRowClassification } from "../ingredients/rowClassification";
import { isHouseholdNonStockIngredient } from "../pantryMatching";
import { resolveRecipeIngredientIdentity } from "../recipeIngredients";
import type { RecipeIngredient, SavedRecipe } from "../recipeRecords";
import { normalizeSavedRecipe, upgradeSavedRecipeVersions } from "../savedRecipe";
import { scaleRecipeForServings, scaleRecipeQuantity } from "../servings";
import { getCookedWeight } from "./cookedFoods";
import { listKinds } from "./generalFoods";
import { assessIngredientImportance, type IngredientImportanceAssessment } from "./ingredientImportance";
import { readFoodPart } from "./sourceFoods";

/** What a recipe asks for at a number of servings, as far as no pantry matters. */
export interface RecipeRequirements {
  readonly servings: number | undefined;
  readonly recipeId: string;
  readonly recipeTitle: string;
  readonly targetServings: number;
  /** One for each row of the recipe. */
  readonly rows: readonly RowRequirement[];
}

/** What a row asks for: one ingredient, all of several, or any one of them. */
export interface RowRequirement {
  /** The whole name of a row that lists several ingredients in it. */
  readonly listName?: string;
  readonly needs: "all" | "any";
  readonly parts: readonly Requirement[];
}

export interface Requirement {
  /** The place of the recipe's row. */
  readonly sourceIndex: number;
  readonly name: string;
  /** Absent while nobody knows which ingredient is meant. */
  readonly ingredientId?: string | undefined;
  readonly stockUnit: BaseStockUnit | "";
  /** As the recipe writes it. */
  readonly quantity: IngredientQuantity;
  readonly unit: string;
  /** The same as a number; 0 for none. */
  readonly amount: number;
  /** Only whether the ingredient is there counts, as for salt to taste. */
  readonly isPresence: boolean;
  /** The amount is that of tins or other packages. */
  readonly isPackaged: boolean;
  /** Which part of the food is used, such as the juice of a lemon; empty for all of it. */
  readonly part: string;
  readonly rowType: IngredientRowClassification["rowType"];
  readonly isNonStock: boolean;
  readonly optional: boolean;
  readonly notes: string;
  readonly component: string;
  readonly importance: IngredientImportanceAssessment;
  /** Other ingredients that serve as well, where the recipe leaves the kind open: olive oil for "oil". */
  readonly kinds: readonly string[];
  /** How many times heavier the food is in this amount than before it is cooked. */
  readonly cookedWeight: number;
  /** The recipe's line, which may name the size of what is counted. */
  readonly line: string;
  /** All that the recipe says beside the ingredient's name: a cup of it chopped weighs more than one of its leaves. */
  readonly wording: string;
}

/** The recipe's requirements. The latest are kept with it: the pantry changes far more often than the recipe does. */
export function getRecipeRequirements(recipe: SavedRecipe, servings: number | undefined): RecipeRequirements {
  const kept = latestOf(recipe);
  if (!kept.latest || kept.latest.servings !== servings) kept.latest = readRequirements(recipe, servings);
  return kept.latest;
}

const latestOf = memoizeByObject((_recipe: SavedRecipe): { latest?: RecipeRequirements } => ({}));

function readRequirements(saved: SavedRecipe, servings: number | undefined): RecipeRequirements {
  const recipe = settleRecipe(saved);
  const { desiredServings, multiplier, scaledIngredients } = scaleRecipeForServings(recipe, servings);
  return {
    servings,
    recipeId: recipe.id,
    recipeTitle: recipe.title,
    targetServings: desiredServings,
    rows: scaledIngredients.map(({ scaledQuantity, ...row }, sourceIndex) =>
      readRow({ ...row, quantity: scaledQuantity }, sourceIndex, multiplier),
    ),
  };
}

/**
 * The recipe as today's rules read it, with the rows that answers speak of. Stored recipes have that form already, and
 * reading them all again would take far longer than all the rest.
 */
export function settleRecipe(recipe: SavedRecipe): SavedRecipe {
  const current = upgradeSavedRecipeVersions(recipe);
  const isSettled = current.ingredients.every(({ normalizationStatus }) => normalizationStatus === "normalized");
  return isSettled ? current : normalizeSavedRecipe(current);
}

function readRow(row: RecipeIngredient, sourceIndex: number, multiplier: number): RowRequirement {
  const importance = assessIngredientImportance(row);
  const read = (part: RecipeIngredient): Requirement => ({ ...readRequirement(part), sourceIndex, importance });
  if (row.normalizationStatus === "normalized") {
    return { needs: "any", parts: [row, ...findAlternatives(row, multiplier)].map(read) };
  }
  const { needs, names } = splitCompoundIngredientName(row.name);
  if (names.length < 2) return { needs, parts: [read(row)] };
  // One of something that names several things is no amount: «salt and pepper».
  const isAmountOfWhole = row.quantity === 1 && hasPlainUnit(row);
  const parts = names.map((name) => ({
    ...read(identify({ ...row, name })),
    ...(isAmountOfWhole && { isPresence: true }),
  }));
  return { listName: row.name, needs, parts };
}

function readRequirement(row: RecipeIngredient): Omit<Requirement, "sourceIndex" | "importance"> {
  const { canonicalName, notes, quantity } = row;
  const ingredientId = resolveConnectedMilIngredientId(row.ingredientId);
  const { ingredientName, rowType } = classifyRecipeIngredientRow(row.name, notes, getRowLine(row));
  const name = canonicalName || ingredientName;
  const amount = parseRequirementQuantity(quantity);
  const line = getRowLine(row);
  const ownWords = readOwnWords(row);
  return {
    name,
    ingredientId,
    stockUnit: row.canonicalPantryUnit ?? "",
    quantity,
    unit: row.unit,
    amount,
    isPresence: amount <= 0 || (row.requirementMode ?? inferIngredientRequirementMode(row)) === "presence",
    isPackaged: namesPackage(`${row.unit} ${line}`),
    part: readFoodPart(ingredientName),
    rowType,
    isNonStock: isHouseholdNonStockIngredient({ ingredientId, ingredientName: name, row }),
    optional: row.optional || rowType !== "ingredient",
    notes,
    component: row.component?.trim() ?? "",
    kinds: listKinds(ingredientId, ownWords, amount > 0 && isCountUnitOrBlank(row.unit)),
    cookedWeight: getCookedWeight(ingredientId, ownWords),
    line,
    wording: [row.name === canonicalName ? "" : row.name, notes, line].filter(Boolean).join(" "),
  };
}

/** What the recipe itself calls the food. A row may be named by the catalogue, and only its line then says "oil". */
function readOwnWords(row: RecipeIngredient): string {
  const line = getRowLine(row);
  const isNamedAnew = row.userEditedIdentity && expandIngredientLine(line)[0]?.name !== row.name;
  return line === "" || isNamedAnew || row.milIdentityConfirmedByUser ? `${row.notes} ${row.name}` : line;
}

/** The row with the ingredient that its name alone stands for. */
function identify(row: RecipeIngredient): RecipeIngredient {
  const { quantity, unit } = row;
  const { ingredient } = resolveRecipeIngredientIdentity({
    ...row,
    sourceIngredientLine: undefined,
    originalText: undefined,
  });
  return { ...ingredient, quantity, unit };
}

/** What the recipe takes as well: «50 g butter or margarine» is butter, with margarine among its notes. */
function findAlternatives(row: RecipeIngredient, multiplier: number): RecipeIngredient[] {
  return Array.from(row.notes.matchAll(/\balternative: ([^;,]+)/g), ([, text = ""]) => {
    const [parsed, ...others] = expandIngredientLine(text);
    if (!parsed || others.length > 0) return [];
    const found = identify({ ...row, ...parsed, optional: row.optional, notes: "", component: row.component });
    if (found.normalizationStatus !== "normalized" || found.ingredientId === row.ingredientId) return [];
    const own = parsed.quantity !== "" && {
      quantity: scaleRecipeQuantity(parsed.quantity, multiplier),
      unit: parsed.unit,
    };
    return [{ ...found, quantity: row.quantity, unit: row.unit, ...own, requirementMode: row.requirementMode }];
  }).flat();
}

/** The ingredients that a name lists: «butter or margarine», «salt and pepper». */
function splitCompoundIngredientName(
  name: string,
): Pick<RowRequirement, "needs"> & { readonly names: readonly string[] } {
  const whole = { needs: "all", names: [name] } as const;
  if (resolveConnectedMilIngredientIdentity(name)) return whole;
  const text = name.replace(/\b(?:to taste|as needed|as required|for brushing)\b/gi, " ");
  const split = (words: RegExp) =>
    text
      .split(words)
      .map((part) => part.trim())
      .filter(Boolean);
  const choices = split(/\sor\s/i);
  if (choices.length > 1 && !choices.some((choice) => readSingleAmount(choice) !== undefined)) {
    return { needs: "any", names: choices };
  }
  const parts = split(/\s(?:and|&)\s/i);
  return parts.length > 1 ? { needs: "all", names: parts } : whole;
}

/** An amount as a number: "a few" is 2, a range its middle, and what can't be read is 0. */
function parseRequirementQuantity(quantity: IngredientQuantity): number {
  if (typeof quantity === "number") return Number.isFinite(quantity) ? quantity : 0;
  const amount = readSingleAmount(quantity) ?? parseRecipeQuantityValue(quantity.replace(/\bor\b/i, "-"));
  return typeof amount === "number" ? amount : 0;
}

const AMOUNT_WORDS = new Map([
  ["a", 1],
  ["an", 1],
  ["couple", 2],
  ["a couple", 2],
  ["few", 2],
  ["a few", 2],
  ["some", 2],
]);

function readSingleAmount(text: string): number | undefined {
  return AMOUNT_WORDS.get(text.trim().toLowerCase()) ?? readPlainQuantity(text);
}
