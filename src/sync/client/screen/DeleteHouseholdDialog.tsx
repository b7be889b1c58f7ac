import { useState } from "react";
import { ModalDialog, PrimaryButton, SecondaryButton } from "../../../shell/ui";

type DeleteHouseholdDialogProps = {
  householdName: string | undefined;
  onCancel: () => void;
  onConfirm: () => void;
};

/** Nobody deletes a household by a slip: its exact name has to be typed. */
export function DeleteHouseholdDialog({ householdName, onCancel, onConfirm }: DeleteHouseholdDialogProps) {
  const [typed, setTyped] = useState("");
  const phrase = `DELETE ${householdName || "HOUSEHOLD"}`;
  return (
    <ModalDialog
      open
      title="Permanently Delete Household?"
      onClose={onCancel}
      footer={
        <>
          <SecondaryButton onClick={onCancel}>Cancel</SecondaryButton>
          <PrimaryButton className="pv-danger" disabled={typed !== phrase} onClick={onConfirm}>
            Delete Household
          </PrimaryButton>
        </>
      }
    >
      <p>
        This permanently deletes the remote Provendi household, every synchronized record, saved household media,
        pairing code, and device credential. Local content on this device remains, but it will no longer synchronize.
      </p>
      <label className="pv-field">
        <span>
          Type <strong>{phrase}</strong> to continue
        </span>
        <input
          className="pv-input"
          value={typed}
          autoComplete="off"
          spellCheck={false}
          onChange={(event) => setTyped(event.target.value)}
        />
      </label>
    </ModalDialog>
  );
}
