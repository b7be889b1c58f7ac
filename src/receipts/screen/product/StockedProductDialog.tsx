import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { formatPantryQuantity } from "../../../pantry/itemDisplay";
import { ConfirmationDialog, ModalDialog, Refusal, SecondaryButton, useSaving } from "../../../shell/ui";
import { readAutomaticShopping } from "../../tripStore";
import { undoAutomaticShoppingItemWithLock } from "../../undoStock";
import { GuidedProductEvidencePanel, useScanEvidence } from "../ProductEvidence";
import "../receipts.css";

type StockedProductDialogProps = { tripId: string; returnLabel: string; onClose: () => void };

/** A scanned package that is in the pantry, with its photos and the way back. */
export function StockedProductDialog({ tripId, returnLabel, onClose }: StockedProductDialogProps) {
  const [trip, setTrip] = useState(() => readAutomaticShopping().value.trips.find(({ id }) => id === tripId));
  const [isAsking, setAsking] = useState(false);
  const [error, setError] = useState("");
  const [isSaving, save] = useSaving();
  const item = trip?.items[0];
  const photoRoles = item?.original.guidedProductCapture?.photoRoles ?? [];
  const mediaId = trip?.captures.find((capture) => capture.itemId === item?.id)?.mediaId;
  const evidence = useScanEvidence(mediaId ?? "", photoRoles);
  const undo = () =>
    save(
      async () => {
        setTrip(await undoAutomaticShoppingItemWithLock(tripId, item!.id));
        setAsking(false);
      },
      (cause) => {
        setAsking(false);
        setError(messageOf(cause, "Undo could not be saved. Your stock was kept."));
      },
    );
  return (
    <>
      <ModalDialog
        open
        title={item?.description ?? "Stocked product"}
        onClose={onClose}
        footer={<SecondaryButton onClick={onClose}>{returnLabel}</SecondaryButton>}
      >
        {!item && <p role="status">This AI shopping trip is unavailable.</p>}
        <Refusal>{error}</Refusal>
        {item && (
          <>
            <div className="pv-list pv-facts">
              <div className="pv-row">
                <span className="pv-row-text">
                  <small>{item.state === "undone" ? "Stocking undone" : "Stocked"}</small>
                  <strong>
                    {item.ingredientName}: {formatPantryQuantity(item.quantity ?? 0, item.unit ?? "g").text} (
                    {countOf(item.packageCount ?? 1, "package")})
                  </strong>
                </span>
                {item.state === "stocked" && (
                  <SecondaryButton className="pv-compact" onClick={() => setAsking(true)}>
                    Undo
                  </SecondaryButton>
                )}
              </div>
            </div>
            <GuidedProductEvidencePanel evidence={evidence} />
          </>
        )}
      </ModalDialog>
      <ConfirmationDialog
        open={isAsking}
        title="Undo this purchase?"
        message={`Undo stocking for ${item?.ingredientName ?? "this item"}? Only this purchase will be removed from stock. Other purchases are kept.`}
        confirmLabel="Undo purchase"
        destructive
        confirming={isSaving}
        confirmingLabel="Saving Undo…"
        onCancel={() => setAsking(false)}
        onConfirm={undo}
      />
    </>
  );
}
