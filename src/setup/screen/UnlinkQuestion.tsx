import { useState } from "react";
import { messageOf } from "../../base/errors";
import { ConfirmationDialog, useSaving } from "../../shell/ui";
import { LEAVING_ALONE, UnconfirmedDepartureError, unlinkProvendiHousehold } from "../../sync/client/leaving";

/** Takes the device out of its household, if need be without the household's service. */
export function UnlinkQuestion({ onCancel, onUnlinked }: { onCancel: () => void; onUnlinked: () => void }) {
  const [isUnlinking, unlink] = useSaving();
  const [withoutService, setWithoutService] = useState(false);
  const [error, setError] = useState("");
  const confirm = () => {
    setError("");
    return unlink(
      async () => {
        await unlinkProvendiHousehold({ withoutService });
        onUnlinked();
      },
      (reason) => {
        if (reason instanceof UnconfirmedDepartureError) setWithoutService(true);
        else
          setError(messageOf(reason, "This device could not be unlinked. Its household setup has not been changed."));
      },
    );
  };
  return (
    <ConfirmationDialog
      open
      destructive
      {...(withoutService ? LEAVING_ALONE : QUESTION)}
      errorMessage={error}
      cancelLabel="Keep Household Link"
      confirming={isUnlinking}
      confirmingLabel="Unlinking"
      onCancel={onCancel}
      onConfirm={confirm}
    />
  );
}

const QUESTION = {
  title: "Use This Device Independently?",
  message:
    "This device is linked to a Provendi household. Continuing will revoke its household registration and clear its local sync credentials, pending sync queue, and link state. Pantry, recipe, and shopping content already on this device will remain here.",
  confirmLabel: "Unlink and Continue",
};
