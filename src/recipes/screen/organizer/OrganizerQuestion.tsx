/*
 * Shows the confirmation dialog for the organizer's open request, and nothing while there is none.
 * The action in the request picks the wording from ORGANIZER_ACTIONS, and both answers go back to
 * the organizer, which also tells whether saving is under way.
 */
import { ConfirmationDialog } from "../../../shell/ui";
import { ORGANIZER_ACTIONS } from "./organizerActions";
import type { RecipeOrganizer } from "./useRecipeOrganizer";

/** Asks before a shortcut changes where a recipe stands. */
export function OrganizerQuestion({ organizer }: { organizer: RecipeOrganizer }) {
  const { request } = organizer;
  if (!request) return null;
  const { title, ask, confirmLabel, confirmingLabel } = ORGANIZER_ACTIONS[request.action];
  return (
    <ConfirmationDialog
      open
      title={title}
      message={ask(request.recipe.title, request.destination.label)}
      confirmLabel={confirmLabel}
      confirmingLabel={confirmingLabel}
      confirming={organizer.isSaving}
      destructive={request.action !== "add"}
      onCancel={organizer.cancel}
      onConfirm={organizer.confirm}
    />
  );
}
