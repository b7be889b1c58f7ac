import { type ReactNode, useState } from "react";
import { messageOf } from "../../../base/errors";
import { PrimaryButton, SecondaryButton } from "../buttons";
import { useSaving } from "../useSaving";
import { ModalDialog } from "./ModalDialog";
import { Refusal } from "./Refusal";

type FormDialogProps = {
  title: string;
  confirmLabel: string;
  failure: string;
  /** Resolves to why it stays open, which may be an empty text, or to nothing. */
  work: () => Promise<string | undefined>;
  onClose: () => void;
  children: ReactNode;
};

/** A short form. It closes once it is saved, and says what keeps it from that. */
export function FormDialog({ title, confirmLabel, failure, work, onClose, children }: FormDialogProps) {
  const [isSaving, save] = useSaving();
  const [error, setError] = useState("");
  const submit = () =>
    save(
      async () => {
        const refusal = await work();
        if (refusal === undefined) onClose();
        else setError(refusal);
      },
      (reason) => setError(messageOf(reason, failure)),
    );
  return (
    <ModalDialog
      open
      fitVisualViewport
      title={title}
      onClose={onClose}
      closeDisabled={isSaving}
      footer={
        <>
          <SecondaryButton disabled={isSaving} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton loading={isSaving} onClick={submit}>
            {confirmLabel}
          </PrimaryButton>
        </>
      }
    >
      <form
        className="pv-stack"
        onSubmit={(event) => {
          event.preventDefault();
          void submit();
        }}
      >
        {children}
        <Refusal>{error}</Refusal>
      </form>
    </ModalDialog>
  );
}
