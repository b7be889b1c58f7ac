import { readUnreadLine } from "../../parsing/unreadMarks";
import type { RecipeIngredient } from "../recipeRecords";

/** Whether an amount stands in the recipe that nobody could read, and the user hasn't said it either. */
export function lacksReadAmount(row: RecipeIngredient): boolean {
  if (row.quantity !== "" || (row.userEditedQuantity && row.unit === "")) return false;
  return readUnreadLine(row.sourceIngredientLine || row.originalText || "")?.lacks === "amount";
}

/** The row as the user has it who says that it needs no amount. */
export function withoutAmount(row: RecipeIngredient): RecipeIngredient {
  return { ...row, quantity: "", unit: "", userEditedQuantity: true };
}
