import { ModalDialog, PrimaryButton } from "../../shell/ui";

/** How something long or important has ended. */
export type Result = { readonly title: string; readonly message: string; readonly isFailure?: boolean };

type ResultDialogProps = { result: Result | null; onClose: () => void };

export function ResultDialog({ result, onClose }: ResultDialogProps) {
  return (
    <ModalDialog
      open={result !== null}
      title={result?.title ?? ""}
      titleReturnsOnClick={false}
      onClose={onClose}
      footer={
        <PrimaryButton data-dialog-initial-focus="" onClick={onClose}>
          Done
        </PrimaryButton>
      }
    >
      <p role={result?.isFailure ? "alert" : "status"} className={result?.isFailure ? "pv-field-error" : undefined}>
        {result?.message}
      </p>
    </ModalDialog>
  );
}
