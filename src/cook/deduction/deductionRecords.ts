import type { PantryItem } from "../../pantry/pantryRecords";

// What cooking takes from the pantry. These records live only in memory; what is stored is the change of stock.

/** What finishing a recipe would take. Amounts are in the pantry item's own unit. */
export interface CookDeductionPreview {
  readonly deductions: readonly CookDeduction[];
  /** Rows of the recipe of which nothing is taken. */
  readonly unsafeItems: readonly UnsafeRow[];
  readonly shortages: readonly CookShortage[];
}

export interface UnsafeRow {
  readonly ingredientName: string;
  readonly reason: string;
  /** It goes without saying, and is only told afterwards. */
  readonly isNoted?: boolean;
}

interface Matched {
  readonly pantryItemId: string;
  readonly pantryItemName: string;
  /** The recipe's own names for it: "Butter + Melted Butter". */
  readonly ingredientName: string;
  readonly unit: string;
}

export interface CookDeduction extends Matched {
  /** Above 0, and never more than there is. */
  readonly quantityToUse: number;
}

interface CookShortage extends Matched {
  readonly requiredQuantity: number;
  readonly availableQuantity: number;
  readonly shortageQuantity: number;
}

/** What was taken in fact. */
export interface CookDeductionResult extends CookDeductionPreview {
  /** The items of the loaded pantries after it. */
  readonly pantryItems: readonly PantryItem[];
  /** This cooking was recorded before: nothing was done. */
  readonly alreadyCompleted?: true;
  /** The name of the plan that has it noted as cooked now. */
  readonly planName?: string;
}

export interface CookDeductionOptions {
  /** The preview that the user saw and accepted. */
  readonly confirmedPreview?: CookDeductionPreview | undefined;
}

/** Something is short or doubtful, and the user hasn't seen exactly this preview yet. */
export class CookDeductionConfirmationRequired extends Error {
  override readonly name = "CookDeductionConfirmationRequired";
  readonly preview: CookDeductionPreview;

  constructor(preview: CookDeductionPreview) {
    super(
      "Review the Pantry shortages and warnings before finishing cooking. Stock may have changed since the last review.",
    );
    this.preview = preview;
  }
}

export function requireCookDeductionConfirmation(
  preview: CookDeductionPreview,
  { confirmedPreview }: CookDeductionOptions,
): void {
  if (preview.shortages.length === 0 && preview.unsafeItems.every(({ isNoted }) => isNoted)) return;
  if (!confirmedPreview || !isSamePreview(preview, confirmedPreview)) {
    throw new CookDeductionConfirmationRequired(preview);
  }
}

function isSamePreview(a: CookDeductionPreview, b: CookDeductionPreview): boolean {
  const describe = ({ deductions, unsafeItems, shortages }: CookDeductionPreview) =>
    JSON.stringify([deductions, unsafeItems, shortages]);
  return describe(a) === describe(b);
}
