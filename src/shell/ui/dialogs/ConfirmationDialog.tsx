import type { ReactNode } from "react";
import { PrimaryButton, SecondaryButton } from "../buttons";
import { ModalDialog } from "./ModalDialog";

export type ConfirmationDialogProps = {
  open: boolean;
  title: string;
  message: ReactNode;
  errorMessage?: ReactNode;
  confirmLabel?: string;
  cancelLabel?: string;
  destructive?: boolean;
  /** The confirmed work is under way: the dialog can't be closed. */
  confirming?: boolean;
  confirmingLabel?: string;
  onCancel: () => void;
  onConfirm: () => void;
};

export function ConfirmationDialog({
  open,
  title,
  message,
  errorMessage,
  confirmLabel = "Confirm",
  cancelLabel = "Cancel",
  destructive = false,
  confirming = false,
  confirmingLabel,
  onCancel,
  onConfirm,
}: ConfirmationDialogProps) {
  return (
    <ModalDialog
      open={open}
      title={title}
      onClose={onCancel}
      closeDisabled={confirming}
      footer={
        <>
          <SecondaryButton data-dialog-initial-focus="" disabled={confirming} onClick={onCancel}>
            {cancelLabel}
          </SecondaryButton>
          <PrimaryButton
            className={destructive ? "pv-danger" : undefined}
            loading={confirming}
            loadingLabel={confirmingLabel}
            onClick={onConfirm}
          >
            {confirmLabel}
          </PrimaryButton>
        </>
      }
    >
      <p>{message}</p>
      {errorMessage && (
        <p className="pv-field-error" role="alert">
          {errorMessage}
        </p>
      )}
    </ModalDialog>
  );
}
