import { messageOf } from "../../../base/errors";
import { ConfirmationDialog, type Say, useSaving } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";

type DeleteDialogProps = {
  title: string;
  message: string;
  /** What is said where it wasn't deleted. */
  failure: string;
  remove: () => { readonly status: string };
  onDeleted?: () => void;
  onClose: () => void;
  say: Say;
};

/** Asks before a book or a chapter is deleted. It is mounted while it is open. */
export function DeleteDialog({ title, message, failure, remove, onDeleted, onClose, say }: DeleteDialogProps) {
  const [isSaving, save] = useSaving();
  const confirm = async () => {
    const { status } = await withStoredData(remove);
    if (status === "deleted") onDeleted?.();
    else say(failure, "danger");
    onClose();
  };
  return (
    <ConfirmationDialog
      open
      title={title}
      message={message}
      confirmLabel="Delete"
      confirming={isSaving}
      destructive
      onCancel={onClose}
      onConfirm={() =>
        save(confirm, (error) => {
          say(messageOf(error, `${failure} Nothing was changed.`), "danger");
          onClose();
        })
      }
    />
  );
}
