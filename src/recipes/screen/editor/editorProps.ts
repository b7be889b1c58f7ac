import type { PageActions } from "../../../shell/pagePart";
import type { UnfinishedForm } from "../../../storage/unfinishedForms";
import type { SavedRecipe } from "../../recipeRecords";
import type { UnfinishedRecipe } from "./unfinishedRecipe";

export interface RecipeEditorDialogProps {
  readonly open: boolean;
  /** The recipe to change, or the draft of a new one. */
  readonly recipe: SavedRecipe | null;
  readonly mode?: "create" | "edit";
  readonly saveLabel?: string;
  readonly closeAfterSave?: boolean;
  /** Opens at the first ingredient without a match. */
  readonly startsAtReview?: boolean;
  /** The recipe was deleted elsewhere since. */
  readonly isGone?: boolean;
  /** What was typed of this recipe before the browser ended. */
  readonly unfinished?: UnfinishedForm<UnfinishedRecipe> | undefined;
  /** Whether a sudden end of the browser leaves what is typed to the Recipes screen. That one only has saved recipes. */
  readonly isKept?: boolean;
  readonly onSave: PageActions["saveRecipe"];
  readonly onClose: () => void;
}

/** Something that goes only when the user says so. */
export interface Removal {
  readonly title: string;
  readonly message: string;
  readonly remove: () => void;
}
