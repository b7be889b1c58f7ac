import { messageOf } from "../../../base/errors";
import { ConfirmationDialog, useSaving } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { discardRecipeBook } from "../../discardBook";
import type { RecipeBook } from "../../recipeRecords";
import type { Say } from "../organizer/useRecipeOrganizer";

type DeleteBookDialogProps = { book: RecipeBook; onDeleted: () => void; onClose: () => void; say: Say };

export function DeleteBookDialog({ book: { id, name }, onDeleted, onClose, say }: DeleteBookDialogProps) {
  const [isSaving, save] = useSaving();
  const failed = "Recipe book could not be deleted.";
  const remove = async () => {
    const { status } = await withStoredData(() => discardRecipeBook(id));
    if (status === "deleted") onDeleted();
    else say(failed, "danger");
    onClose();
  };
  return (
    <ConfirmationDialog
      open
      title="Delete Recipe Book"
      message={`Are you sure you want to delete ${name}? Recipes will stay in the app, but this book and its chapters will be removed.`}
      confirmLabel="Delete"
      confirming={isSaving}
      destructive
      onCancel={onClose}
      onConfirm={() =>
        save(remove, (error) => {
          say(messageOf(error, `${failed} Nothing was changed.`), "danger");
          onClose();
        })
      }
    />
  );
}
