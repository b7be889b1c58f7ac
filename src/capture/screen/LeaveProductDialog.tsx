import { useState } from "react";
import { ModalDialog, PrimaryButton, Refusal, SecondaryButton } from "../../shell/ui";
import type { ProductScanWork } from "./useProductScan";

type LeaveProductDialogProps = {
  work: ProductScanWork;
  onStay: () => void;
  /** The photos are safe, or gone as the user wanted. */
  onLeave: () => void;
};

/** Whoever closes a scan with photos says what becomes of them. */
export function LeaveProductDialog({ work, onStay, onLeave }: LeaveProductDialogProps) {
  const { isBusy } = work;
  /** What went wrong before was about something else. */
  const [wasTried, setTried] = useState(false);
  return (
    <ModalDialog
      open
      title="Leave this scan?"
      closeDisabled={isBusy}
      onClose={onStay}
      footer={
        <>
          <SecondaryButton
            disabled={isBusy}
            onClick={() => {
              work.startNext();
              onLeave();
            }}
          >
            Discard photos
          </SecondaryButton>
          <SecondaryButton disabled={isBusy} onClick={onStay}>
            Keep scanning
          </SecondaryButton>
          <PrimaryButton
            loading={isBusy}
            loadingLabel="Saving…"
            onClick={async () => {
              setTried(true);
              if (await work.save()) onLeave();
            }}
          >
            Save for later
          </PrimaryButton>
        </>
      }
    >
      <p>Your product photos are still here. Save them for later, or discard them without stocking anything.</p>
      {wasTried && <Refusal>{work.error}</Refusal>}
    </ModalDialog>
  );
}
