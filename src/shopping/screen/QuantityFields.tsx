import { type Ref, useId } from "react";
import { TextField } from "../../shell/ui";

type Amount = { readonly quantity: string; readonly unit: string };

type QuantityFieldsProps = Amount & {
  quantityRef?: Ref<HTMLInputElement>;
  /** What people count the item in. */
  usualUnit?: string;
  onChange: (part: Partial<Amount>) => void;
};

const UNITS = ["each", "g", "kg", "ml", "litre"];

/** How much to buy, as it is typed. A field that is left empty says 0: to be decided in the shop. */
export function QuantityFields({ quantity, unit, quantityRef, usualUnit = "each", onChange }: QuantityFieldsProps) {
  const listId = useId();
  return (
    <div className="pv-field-pairs">
      <TextField
        ref={quantityRef}
        label="Quantity (optional)"
        inputMode="decimal"
        autoComplete="off"
        value={quantity}
        onChange={(text) => onChange({ quantity: text })}
        onFocus={(event) => event.target.select()}
        onBlur={() => quantity.trim() === "" && onChange({ quantity: "0" })}
      />
      <TextField
        label="Unit"
        list={listId}
        autoComplete="off"
        autoCapitalize="none"
        value={unit}
        onChange={(text) => onChange({ unit: text })}
        onFocus={(event) => event.target.select()}
      >
        <datalist id={listId}>
          {[...new Set([usualUnit, ...UNITS])].map((choice) => (
            <option key={choice} value={choice} />
          ))}
        </datalist>
      </TextField>
    </div>
  );
}
