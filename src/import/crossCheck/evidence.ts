import { readBookPhotoOriginalImageUrls } from "../../recipes/pictures/displayImage";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { chooseSourceText } from "../text/sourceText";

/** What an import is checked against: the photos of its pages, else its text. */
export interface CrossCheckEvidence {
  readonly images: readonly string[];
  readonly text: string;
}

export function readCrossCheckEvidence(recipe: SavedRecipe): CrossCheckEvidence {
  const images = readBookPhotoOriginalImageUrls(recipe);
  return { images, text: buildImportSourceTextForCrossCheck(recipe, images.length > 0) };
}

/** The text that readers get with a recipe. Photos speak for themselves: beside them, a text would only mislead. */
export function buildImportSourceTextForCrossCheck(recipe: SavedRecipe, sendsPhotos: boolean): string {
  if (sendsPhotos) return "";
  const text = chooseSourceText(recipe) || writeRecipe(recipe);
  return recipe.sourceType === "website" ? `${describePage(recipe)}\n\n${text}`.trim() : text;
}

function writeRecipe({ title, ingredients, instructions }: SavedRecipe): string {
  const lines = ingredients.map(writeIngredient);
  return [title, lines.join("\n"), instructions.join("\n")].filter(Boolean).join("\n\n").trim();
}

/** An ingredient as the recipe has it. */
export function writeIngredient(row: SavedRecipe["ingredients"][number]): string {
  const written = [row.quantity, row.unit, row.displayName || row.name].filter((part) => part !== "").join(" ");
  return row.sourceIngredientLine || row.originalText || written;
}

/** What a page states apart from its text. */
function describePage({ title, yieldNote, servings, timing = {} }: SavedRecipe): string {
  const minutes = (time: number | undefined) => time && `${time} minutes`;
  const facts = [
    ["Recipe Name", title],
    ["Yield", yieldNote],
    ["Servings", servings > 0 && servings],
    ["Prep Time", minutes(timing.prepMinutes)],
    ["Cook Time", minutes(timing.cookMinutes)],
    ["Total Time", minutes(timing.totalMinutes)],
  ];
  return ["Publisher recipe fields", ...facts.filter(([, fact]) => fact).map((fact) => fact.join(": "))].join("\n");
}
