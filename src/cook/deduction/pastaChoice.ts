import { convertUnitQuantity } from "../../catalogue/units/convert";
import type { IngredientQuantity } from "../../parsing/parsedRecords";
import type { RecipeIngredient, SavedRecipe } from "../../recipes/recipeRecords";
import { markCookIngredientSelection } from "./ingredientAlternatives";

/** A recipe takes fresh or dried lasagne sheets, which weigh differently for the same dish. */
export interface PastaChoice {
  /** The row of the fresh ones. */
  readonly ingredientIndex: number;
  /** Optional rows that say the same of dried ones. */
  readonly alternativeIndexes: readonly number[];
  readonly fresh: RecipeIngredient;
  /** Absent where the recipe gives no single weight for them. */
  readonly dried: RecipeIngredient | undefined;
}

export type PastaForm = "fresh" | "dried";

const LASAGNE_SHEETS = "ING-000729";

export function findFreshDriedPastaChoice({ ingredients }: Pick<SavedRecipe, "ingredients">): PastaChoice | undefined {
  const ingredientIndex = ingredients.findIndex((row) => !row.optional && isLasagne(row) && readForm(row) === "fresh");
  const fresh = ingredients[ingredientIndex];
  if (!fresh) return undefined;
  const isSamePart = ({ component }: RecipeIngredient) =>
    !component || !fresh.component || component === fresh.component;
  const alternativeIndexes = [...ingredients.keys()].filter((index) => {
    const row = ingredients[index]!;
    return index !== ingredientIndex && row.optional && isLasagne(row) && readForm(row) === "dried" && isSamePart(row);
  });
  const text = [fresh.sourceIngredientLine, fresh.originalText, fresh.notes].filter(Boolean).join(" ");
  if (alternativeIndexes.length === 0 && !/\b(?:or|alternative)\b[^;\n]*\bdried\b/i.test(text)) return undefined;
  const rows = alternativeIndexes.map((index) => ingredients[index]!);
  return { ingredientIndex, alternativeIndexes, fresh, dried: findDried(fresh, rows, text) };
}

/** The recipe with the pasta that was used, and without the other. */
export function applyPastaChoice(recipe: SavedRecipe, choice: PastaChoice, form: PastaForm): SavedRecipe {
  const used = choice[form];
  if (!used || !toGrams(used))
    throw new Error("Enter the printed pasta amount in the recipe before finishing cooking.");
  const ingredients = recipe.ingredients
    .map((row, index) =>
      index === choice.ingredientIndex ? markCookIngredientSelection({ ...used, optional: false }) : row,
    )
    .filter((_row, index) => !choice.alternativeIndexes.includes(index));
  return { ...recipe, ingredients };
}

/** A row's weight, at a multiple of its amount; undefined where it has none. */
export function toGrams(row: RecipeIngredient, quantity: IngredientQuantity = row.quantity): number | undefined {
  const { unit, ingredientId, name } = row;
  const grams = convertUnitQuantity({ quantity, fromUnit: unit, toUnit: "g", ingredientId, ingredientName: name });
  return grams.ok && grams.quantity > 0 ? grams.quantity : undefined;
}

function isLasagne({ ingredientId, name, canonicalName, sourceIngredientLine, originalText }: RecipeIngredient) {
  const text = [name, canonicalName, sourceIngredientLine, originalText].join(" ");
  return ingredientId === LASAGNE_SHEETS || /\blasagn[ae]\b/i.test(text);
}

/** The first text that names one form alone decides. What follows an "or" speaks of another row. */
function readForm(row: RecipeIngredient): PastaForm | undefined {
  const beforeOr = (text = "") => text.split(/\bor\b/i, 1)[0]!;
  const texts = [
    row.variantLabel,
    row.displayName,
    row.name,
    row.notes.split(/\balternative\b/i, 1)[0],
    beforeOr(row.sourceIngredientLine),
    beforeOr(row.originalText),
  ];
  for (const text of texts) {
    const isFresh = /\bfresh\b/i.test(text ?? "");
    if (isFresh !== /\b(?:dried|dry)\b/i.test(text ?? "")) return isFresh ? "fresh" : "dried";
  }
  return undefined;
}

const MASS = "(kg|kilograms?|g|grams?|oz|ounces?|lbs?|pounds?)";
const STATED_DRIED = new RegExp(
  `(?:\\bor |\\balternative: ?)(\\d+(?:\\.\\d+)?) ?${MASS}\\b(?: ?/ ?\\d+(?:\\.\\d+)? ?${MASS}\\b)?(?: of)? dried\\b`,
  "gi",
);

/** The dried sheets, where all that the recipe says of their weight agrees. */
function findDried(fresh: RecipeIngredient, rows: readonly RecipeIngredient[], text: string) {
  const stated = Array.from(text.matchAll(STATED_DRIED), ([, amount, unit = ""]) => {
    const quantity = Number(amount);
    const amounts = { quantity, originalQuantity: quantity, displayQuantity: quantity };
    const units = { unit, originalUnit: unit, displayUnit: unit };
    return { ...fresh, ...amounts, ...units, variantLabel: "dried", variantSource: "explicit" } as const;
  });
  const weights = [...stated, ...rows].map((row) => toGrams(row));
  const [first] = weights;
  const agree = first && weights.every((weight) => weight && Math.abs(weight - first) <= 0.000001);
  return agree ? (rows[0] ?? stated[0]) : undefined;
}
