import { useEffect, useState } from "react";
import { messageOf } from "../../../base/errors";
import { ModalDialog, Notice, SecondaryButton } from "../../../shell/ui";
import { hasErrorCode } from "../../../sync/service/protocol";
import { claimScannedProduct, leaveScannedProduct } from "../../products/claimProduct";
import { StockProductDialog } from "./StockProductDialog";

type ScannedProductDialogProps = { groupId: string; returnLabel: string; onDone: (outcome: string) => void };

/** A saved package that somebody goes on with. Only one device of the household does at a time. */
export function ScannedProductDialog({ groupId, returnLabel, onDone }: ScannedProductDialogProps) {
  const [claim, setClaim] = useState<{ readonly isNew: boolean }>();
  const [error, setError] = useState("");
  useEffect(() => {
    let isOpen = true;
    claimScannedProduct(groupId).then(
      (isNew) => {
        if (isOpen) setClaim({ isNew });
        else if (isNew) leave(groupId);
      },
      (cause) => isOpen && setError(describeRefusal(cause)),
    );
    return () => {
      isOpen = false;
    };
  }, [groupId]);
  const close = (outcome = "") => {
    if (claim?.isNew) leave(groupId);
    onDone(outcome);
  };
  if (claim) return <StockProductDialog groupId={groupId} returnLabel={returnLabel} onDone={close} />;
  return (
    <ModalDialog
      open
      title="Stock product"
      onClose={() => close()}
      footer={<SecondaryButton onClick={() => close()}>{returnLabel}</SecondaryButton>}
    >
      {error ? <Notice tone="danger">{error}</Notice> : <p role="status">Opening saved scan…</p>}
    </ModalDialog>
  );
}

function describeRefusal(cause: unknown): string {
  return hasErrorCode(cause, "service-unavailable")
    ? "Without a network nobody can tell whether another device is finishing this scan. It stays saved: open it again when you are connected."
    : messageOf(cause, "This saved scan could not be opened. Try again.");
}

/** Where it can't be noted, the scan stays this device's. */
const leave = (groupId: string) => leaveScannedProduct(groupId).catch(() => undefined);
