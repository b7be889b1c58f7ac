import { useState } from "react";
import { ConfirmationDialog } from "../../../shell/ui";
import type { SavedRecipe } from "../../recipeRecords";
import type { UniversalRecipeViewProps } from "./universalRecipeViewProps";

type DeleteRecipeDialogProps = {
  recipe: SavedRecipe;
  onDelete: NonNullable<UniversalRecipeViewProps["onDelete"]>;
  /** The recipe is still there, for this reason. */
  onKept: (reason: string) => void;
  onClose: () => void;
};

/** It is mounted while it is open. */
export function DeleteRecipeDialog({ recipe, onDelete, onKept, onClose }: DeleteRecipeDialogProps) {
  const [isBusy, setBusy] = useState(false);
  const remove = async () => {
    setBusy(true);
    const reason = await onDelete(recipe);
    if (reason) onKept(reason);
  };
  return (
    <ConfirmationDialog
      open
      title="Permanently delete recipe?"
      message={`Permanently delete "${recipe.title}" from Provendi and all recipe books? This cannot be undone. To keep the recipe and remove only one placement, use Remove from this book/chapter under Move / Copy.`}
      confirmLabel="Delete from Provendi"
      confirmingLabel="Deleting"
      confirming={isBusy}
      destructive
      onCancel={onClose}
      onConfirm={remove}
    />
  );
}
