import { useId, useState } from "react";
import type { PantryItem, PantryProfile } from "../../../pantry/pantryRecords";
import { buildPantryLoadOptions } from "../../../pantry/selection";
import { resolveDefaultStockPantryId } from "../../../pantry/writeTarget";
import type { PageActions } from "../../../shell/pagePart";
import {
  ModalDialog,
  PrimaryButton,
  Refusal,
  SecondaryButton,
  SelectField,
  TextField,
  useSaving,
} from "../../../shell/ui";
import { MASTER_PANTRY_ID } from "../../../storage/keys";

type AddToPantryDialogProps = {
  name: string;
  pantryItems: readonly PantryItem[];
  pantryProfiles: readonly PantryProfile[];
  onAdd: PageActions["addMissingToPantry"];
  onAdded: (message: string) => void;
  onClose: () => void;
};

const NEW_PANTRY = "";

/** Asks which pantry an ingredient goes into. It is mounted while it is open. */
export function AddToPantryDialog(props: AddToPantryDialogProps) {
  const { name, pantryItems, pantryProfiles, onAdd, onAdded, onClose } = props;
  const [pantries] = useState(() =>
    buildPantryLoadOptions(pantryProfiles, pantryItems).filter(({ id }) => id !== MASTER_PANTRY_ID),
  );
  const [pantryId, setPantryId] = useState(() => resolveDefaultStockPantryId(pantries));
  const [newName, setNewName] = useState("");
  const [isSaving, save] = useSaving();
  const [hasFailed, setFailed] = useState(false);
  const isNew = pantryId === NEW_PANTRY;
  const formId = useId();

  const add = async () => {
    const target = isNew ? { newPantryName: newName.trim() } : { targetPantryProfileId: pantryId };
    onAdded(await onAdd({ name, ...target }));
    onClose();
  };

  return (
    <ModalDialog
      open
      title="Add to pantry"
      closeDisabled={isSaving}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton disabled={isSaving} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton
            type="submit"
            form={formId}
            loading={isSaving}
            loadingLabel="Saving ingredient"
            disabled={isNew && newName.trim() === ""}
          >
            {isNew ? "Create" : "Add"}
          </PrimaryButton>
        </>
      }
    >
      <form
        id={formId}
        className="pv-stack"
        onSubmit={(event) => {
          event.preventDefault();
          setFailed(false);
          save(add, () => setFailed(true));
        }}
      >
        <strong>{name}</strong>
        {isSaving && <p role="status">Saving ingredient to your pantry. Please wait.</p>}
        <Refusal>{hasFailed && FAILED}</Refusal>
        <SelectField
          label="Save to pantry"
          value={pantryId}
          options={[
            ...pantries.map((pantry) => [pantry.id, pantry.name] as const),
            [NEW_PANTRY, "Create new pantry"] as const,
          ]}
          onChange={setPantryId}
        />
        {isNew && (
          <TextField
            label="New pantry name"
            placeholder="Type new pantry name"
            autoComplete="off"
            value={newName}
            onChange={setNewName}
          />
        )}
        <p className="pv-body-muted">Choose a writable pantry to stock these ingredients.</p>
      </form>
    </ModalDialog>
  );
}

const FAILED = "Could not save this ingredient. Your entry is still here. Please try again or choose another pantry.";
