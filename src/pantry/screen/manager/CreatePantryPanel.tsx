import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { PrimaryButton, SectionCard, SectionHeader, TextField, useSaving } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { createCustomPantryProfileFromIngredients } from "../../pantryEditing";
import type { PantryItem } from "../../pantryRecords";

type CreatePantryPanelProps = {
  name: string;
  onNameChange: (name: string) => void;
  ingredients: readonly PantryItem[];
  onCreated: (id: string, message: string) => void;
};

/** A new pantry with the ticked ingredients. */
export function CreatePantryPanel({ name, onNameChange, ingredients, onCreated }: CreatePantryPanelProps) {
  const [refusal, setRefusal] = useState("");
  const [isSaving, save] = useSaving();
  const typed = name.trim();
  const selected = countOf(ingredients.length, "selected ingredient");
  const create = async () => {
    const { profile } = await withStoredData(() => createCustomPantryProfileFromIngredients(typed, ingredients));
    const message =
      ingredients.length > 0
        ? `${typed} created with ${selected} and opened for Stock Control.`
        : `${typed} created as an empty pantry and opened for Stock Control. Add ingredients from the Pantry page by dragging a card or using its circled +.`;
    onCreated(profile.id, message);
  };
  return (
    <SectionCard>
      <SectionHeader title="Create New Pantry" action={<span className="pv-body-muted">{selected}</span>} />
      <form
        className="pv-stack"
        onSubmit={(event) => {
          event.preventDefault();
          setRefusal("");
          save(create, (error) => setRefusal(messageOf(error, "The new pantry could not be created.")));
        }}
      >
        <TextField
          label="New pantry name"
          placeholder="For example: Baking Cupboard"
          autoComplete="off"
          value={name}
          aria-invalid={refusal !== "" || undefined}
          onChange={(text) => {
            setRefusal("");
            onNameChange(text);
          }}
        >
          {refusal && (
            <small className="pv-field-error" role="alert">
              {refusal}
            </small>
          )}
        </TextField>
        <PrimaryButton type="submit" fullWidth disabled={typed === ""} loading={isSaving}>
          Create Pantry
        </PrimaryButton>
      </form>
      <p className="pv-body-muted pv-small">
        Enter a pantry name to create new pantry. Please tick the checkbox of the ingredient below to select ingredients
        you want in your new pantry. Selecting ingredients is optional at this stage, and you can also add them later by
        dragging a card or using its circled + sign on the Pantry page to add them to your new pantry.
      </p>
    </SectionCard>
  );
}
