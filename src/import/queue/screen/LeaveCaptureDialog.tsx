import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { readDeviceProfile } from "../../../device/deviceProfile";
import { isScanTakenElsewhere } from "../../../products/scans/claimedScans";
import { ModalDialog, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { discardAutomaticRecipeCapture } from "../discardedCapture";
import { describeKeeping } from "../recipeJob";
import { useRecipeJob } from "./useRecipeJob";

type LeaveCaptureDialogProps = {
  captureId: string;
  onStay: () => void;
  onKeep: () => void;
  onDiscarded: () => void;
};

/** Asks what becomes of a recipe that is on its way. */
export function LeaveCaptureDialog({ captureId, onStay, onKeep, onDiscarded }: LeaveCaptureDialogProps) {
  const { job } = useRecipeJob(captureId);
  const isInHousehold = readDeviceProfile().linkedHouseholdId !== undefined;
  const [error, setError] = useState("");
  const [isDiscarding, run] = useSaving();
  const discard = () =>
    run(
      async () => {
        await discardAutomaticRecipeCapture(captureId);
        onDiscarded();
      },
      (failure) => setError(messageOf(failure, "The recipe scan could not be cleared. Try again.")),
    );
  return (
    <ModalDialog
      open
      title="Leave this recipe?"
      titleReturnsOnClick={false}
      closeDisabled={isDiscarding}
      onClose={onStay}
      footer={
        <>
          <SecondaryButton disabled={isDiscarding} onClick={onStay}>
            Stay
          </SecondaryButton>
          <SecondaryButton loading={isDiscarding} loadingLabel="Clearing recipe scan…" onClick={discard}>
            Discard
          </SecondaryButton>
          <PrimaryButton disabled={isDiscarding} data-dialog-initial-focus="" onClick={onKeep}>
            Keep for later
          </PrimaryButton>
        </>
      }
    >
      <p>{describeKeeping(job, isInHousehold, isScanTakenElsewhere(captureId))} Or discard it.</p>
      {error && (
        <p className="pv-field-error" role="alert">
          {error}
        </p>
      )}
    </ModalDialog>
  );
}
