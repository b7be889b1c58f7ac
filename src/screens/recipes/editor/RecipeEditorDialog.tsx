import { useState } from "react";
import type { SavedRecipe } from "../../../recipes/savedRecipe";
import type { PageActions } from "../../../shell/pagePart";
import { ModalDialog, PrimaryButton } from "../../../shell/ui";

export interface RecipeEditorDialogProps {
  readonly open: boolean;
  /** The recipe to change, or the draft of a new one. */
  readonly recipe: SavedRecipe | null;
  readonly mode?: "create" | "edit";
  readonly saveLabel?: string;
  readonly closeAfterSave?: boolean;
  readonly onSave: PageActions["saveRecipe"];
  readonly onClose: () => void;
}

/** Where a recipe is typed in or corrected. */
export function RecipeEditorDialog({ open, recipe, mode = "edit", onSave, onClose }: RecipeEditorDialogProps) {
  const [title, setTitle] = useState(recipe?.title ?? "");
  if (!recipe) return null;
  return (
    <ModalDialog
      open={open}
      title={mode === "create" ? "Add Recipe Manually" : "Edit Recipe"}
      onClose={onClose}
      footer={<PrimaryButton onClick={() => onSave({ ...recipe, title }, recipe).then(onClose)}>Save</PrimaryButton>}
    >
      <label className="pv-field">
        <span>Recipe name</span>
        <input className="pv-input" value={title} onChange={(event) => setTitle(event.target.value)} />
      </label>
    </ModalDialog>
  );
}
