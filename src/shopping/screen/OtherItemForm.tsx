import { useRef, useState } from "react";
import { FormSection, SecondaryButton, TextField } from "../../shell/ui";
import { type AdditionFormProps, NO_AMOUNT, WRONG_AMOUNT } from "./FoodIngredientForm";
import { isSoundAmount } from "./PendingAdditions";
import { QuantityFields } from "./QuantityFields";

type OtherItemFormProps = AdditionFormProps & { name: string; onNameChange: (name: string) => void };

/** Takes down what is no food of the catalogue. */
export function OtherItemForm({ name, onNameChange, onStatus, onAdd }: OtherItemFormProps) {
  const [amount, setAmount] = useState(NO_AMOUNT);
  const field = useRef<HTMLInputElement>(null);

  const submit = () => {
    if (name.trim() === "") onStatus("Enter the name of the other item.");
    else if (!isSoundAmount(amount.quantity, amount.unit)) {
      onStatus(WRONG_AMOUNT);
      return;
    } else {
      onAdd({ name: name.trim(), ...amount, unit: amount.unit.trim() || "each" });
      onNameChange("");
      setAmount(NO_AMOUNT);
    }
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
          value={name}
          onChange={onNameChange}
        />
        <QuantityFields {...amount} onChange={(part) => setAmount((latest) => ({ ...latest, ...part }))} />
        <SecondaryButton type="submit">Add Other Item</SecondaryButton>
      </FormSection>
    </form>
  );
}
