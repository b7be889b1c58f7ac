import { refuseMixedRows } from "../../recipes/ingredients/typedLines";
import type { RecipeIngredient } from "../../recipes/recipeRecords";

/** Why a review can't be saved as it stands, and the field that it is about. */
export interface ReviewFault {
  readonly message: string;
  readonly field?: HTMLElement | null | undefined;
}

export function findReviewFault(form: HTMLElement, rows: readonly RecipeIngredient[]): ReviewFault | undefined {
  const field = form.querySelector<HTMLElement>("[data-unreadable]");
  if (field) return { message: field.dataset.unreadable!, field };
  const message = refuseMixedRows(rows);
  if (!message) return undefined;
  const rowAt = rows.findIndex((row) => refuseMixedRows([row]));
  return { message, field: form.querySelectorAll(".pv-check-rows > li")[rowAt]?.querySelector("input") };
}

/** The field may lie below the buttons, or in a part that is folded. */
export function showField(field: HTMLElement): void {
  field.closest("details")?.setAttribute("open", "");
  field.scrollIntoView({ block: "center" });
  field.focus({ preventScroll: true });
}
