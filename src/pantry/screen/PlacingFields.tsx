import { useState } from "react";
import { messageOf } from "../../base/errors";
import { ConfirmationDialog, FormSection, Notice, SecondaryButton, SelectField, useSaving } from "../../shell/ui";
import type { PantryItem } from "../pantryRecords";
import { isHouseholdAddedPantryIngredient } from "../selection";
import type { ActionResult, IngredientPlacing } from "./ingredientActions";

type PlacingFieldsProps = Omit<IngredientPlacing, "onSaved"> & { ingredient: PantryItem };

/** Where the ingredient is kept. What is done here is saved at once. */
export function PlacingFields({
  ingredient,
  pantryLocations = [],
  pantryOptions = [],
  pantryMembershipAction = "move",
  onMoveToPantry,
  onDeleteIngredient,
}: PlacingFieldsProps) {
  const [chosenId, setChosenId] = useState("");
  const [result, setResult] = useState<ActionResult>();
  const [confirming, setConfirming] = useState(false);
  const isHere = (id: string) => pantryLocations.some((pantry) => pantry.id === id);
  const isAdding = pantryMembershipAction === "add";
  const [isSaving, save] = useSaving();
  const carryOut = (action: () => Promise<ActionResult>) =>
    save(
      async () => setResult(await action()),
      (error) => setResult({ ok: false, message: messageOf(error, "The change was not saved. Please try again.") }),
    );

  return (
    <>
      {onMoveToPantry && !pantryOptions.every(({ id }) => isHere(id)) && (
        <FormSection>
          <SelectField
            label={isAdding ? "Add to another pantry" : "Move to another pantry"}
            value={chosenId}
            options={[
              ["", "Choose pantry"],
              ...pantryOptions.map(({ id, name }) => [id, isHere(id) ? `${name} (current)` : name] as const),
            ]}
            isDisabled={isHere}
            onChange={(id) => {
              setChosenId(id);
              setResult(undefined);
            }}
          />
          <SecondaryButton
            disabled={chosenId === ""}
            loading={isSaving}
            onClick={() =>
              carryOut(async () => {
                const moved = await onMoveToPantry(chosenId);
                if (moved.ok) setChosenId("");
                return moved;
              })
            }
          >
            {isAdding ? "Add Ingredient" : "Move Ingredient"}
          </SecondaryButton>
        </FormSection>
      )}
      {result && (
        <Notice tone={result.ok ? "success" : "danger"}>
          <p>{result.message}</p>
          {result.ok && <p>Pantry change saved. Cancel edits only discards unsaved changes.</p>}
        </Notice>
      )}
      {onDeleteIngredient && isHouseholdAddedPantryIngredient(ingredient) && (
        <SecondaryButton className="pv-danger" disabled={isSaving} onClick={() => setConfirming(true)}>
          Delete Ingredient
        </SecondaryButton>
      )}
      <ConfirmationDialog
        open={confirming}
        title="Delete Custom Ingredient?"
        message={`Delete ${ingredient.name} from every pantry? Its current stock and saved custom details will also be removed. Provendi’s built-in ingredient list stays intact.`}
        confirmLabel="Delete Ingredient"
        destructive
        onCancel={() => setConfirming(false)}
        onConfirm={() => {
          setConfirming(false);
          if (onDeleteIngredient) carryOut(() => onDeleteIngredient(ingredient.id));
        }}
      />
    </>
  );
}
