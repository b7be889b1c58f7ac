import { useEffect, useState } from "react";
import { messageOf } from "../../base/errors";
import { ModalDialog, Notice, SecondaryButton } from "../../shell/ui";
import { claimScannedProduct } from "../products/claimProduct";
import { StockProductDialog } from "./StockProductDialog";

type ScannedProductDialogProps = { groupId: string; returnLabel: string; onDone: (outcome: string) => void };

/** A saved package that somebody goes on with. Only one device of the household does at a time. */
export function ScannedProductDialog({ groupId, returnLabel, onDone }: ScannedProductDialogProps) {
  const [isOurs, setOurs] = useState(false);
  const [error, setError] = useState("");
  useEffect(() => {
    let isOpen = true;
    claimScannedProduct(groupId).then(
      () => isOpen && setOurs(true),
      (cause) => isOpen && setError(messageOf(cause, "This saved scan could not be opened. Try again.")),
    );
    return () => {
      isOpen = false;
    };
  }, [groupId]);
  if (isOurs) return <StockProductDialog groupId={groupId} returnLabel={returnLabel} onDone={onDone} />;
  const close = () => onDone("");
  return (
    <ModalDialog
      open
      title="Stock product"
      onClose={close}
      footer={<SecondaryButton onClick={close}>{returnLabel}</SecondaryButton>}
    >
      {error ? <Notice tone="danger">{error}</Notice> : <p role="status">Opening saved scan…</p>}
    </ModalDialog>
  );
}
