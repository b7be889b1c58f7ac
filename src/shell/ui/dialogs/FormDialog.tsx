import { type ReactNode, useId, useState } from "react";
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
  const id = useId();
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
          <PrimaryButton type="submit" form={id} loading={isSaving}>
            {confirmLabel}
          </PrimaryButton>
        </>
      }
    >
      <form
        id={id}
        className="pv-stack"
        noValidate
        onKeyDown={(event) => {
          // In a search, it only finds.
          if (event.key === "Enter" && event.target instanceof HTMLInputElement && event.target.type === "search") {
            event.preventDefault();
          }
        }}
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
