import { useRef } from "react";
import { FormSection, SecondaryButton, TextField } from "../../shell/ui";
import { type AdditionFormProps, type ItemDraft, WRONG_AMOUNT } from "./FoodIngredientForm";
import { type Addition, isSoundAmount } from "./PendingAdditions";
import { QuantityFields } from "./QuantityFields";

export function readOtherDraft({ text, quantity, unit }: ItemDraft): Addition {
  return { name: text.trim(), quantity, unit: unit.trim() || "each" };
}

/** Takes down what is no food of the catalogue. */
export function OtherItemForm({ draft, onDraftChange, onStatus, onAdd }: AdditionFormProps) {
  const field = useRef<HTMLInputElement>(null);

  const submit = () => {
    if (draft.text.trim() === "") onStatus("Enter the name of the other item.");
    else if (!isSoundAmount(draft.quantity, draft.unit)) {
      onStatus(WRONG_AMOUNT);
      return;
    } else onAdd(readOtherDraft(draft));
    field.current?.focus();
  };

  return (
    <form
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        submit();
      }}
    >
      <FormSection title="Other item (not in All ingredients)">
        <p className="pv-body-muted">
          Use this for toiletries, cleaning supplies, pet products, stationery, or any other shopping need.
        </p>
        <TextField
          ref={field}
          label="Item name"
          autoComplete="off"
          placeholder="Start typing an item name"
          value={draft.text}
          onChange={(text) => onDraftChange({ ...draft, text })}
        />
        <QuantityFields
          quantity={draft.quantity}
          unit={draft.unit}
          onChange={(part) => onDraftChange({ ...draft, ...part })}
        />
        <SecondaryButton type="submit">Add Other Item</SecondaryButton>
      </FormSection>
    </form>
  );
}
