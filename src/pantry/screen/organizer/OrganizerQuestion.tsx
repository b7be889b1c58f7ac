import { ConfirmationDialog } from "../../../shell/ui";
import { ORGANIZER_ACTIONS } from "./organizerActions";
import type { PantryOrganizer } from "./usePantryOrganizer";

/** Asks before a shortcut changes where an ingredient is kept. */
export function OrganizerQuestion({ organizer }: { organizer: PantryOrganizer }) {
  const { request } = organizer;
  if (!request) return null;
  const { title, ask, confirmLabel } = ORGANIZER_ACTIONS[request.action];
  return (
    <ConfirmationDialog
      open
      title={title}
      message={ask(request.ingredient.name, request.destination.name)}
      confirmLabel={confirmLabel}
      confirming={organizer.isSaving}
      destructive={request.action === "remove"}
      onCancel={organizer.cancel}
      onConfirm={organizer.confirm}
    />
  );
}
