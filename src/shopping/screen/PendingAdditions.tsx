import { Trash2 } from "lucide-react";
import { parseTypedAmount } from "../../base/numbers";
import { IconButton, TextField } from "../../shell/ui";
import { QuantityFields } from "./QuantityFields";

/** What will be put on the list. The quantity stays as typed, so that nothing typed is lost. */
export interface PendingShoppingAddition {
  readonly id: string;
  readonly name: string;
  readonly quantity: string;
  readonly unit: string;
  /** The catalogue's id; absent for what is no food. */
  readonly matchedIngredientId?: string | undefined;
  /** "Hovis": which one of that food. */
  readonly remark?: string | undefined;
}

export type Addition = Omit<PendingShoppingAddition, "id">;

export function isSoundAddition({ name, quantity, unit }: PendingShoppingAddition): boolean {
  return name.trim() !== "" && isSoundAmount(quantity, unit);
}

/** No amount at all, or one with its unit. */
export function isSoundAmount(quantity: string, unit: string): boolean {
  const amount = parseTypedAmount(quantity);
  return amount === 0 || (amount > 0 && unit.trim() !== "");
}

type PendingAdditionsProps = {
  additions: readonly PendingShoppingAddition[];
  /** What is wrong is marked once the user has tried to finish. */
  isChecked: boolean;
  onChange: (additions: readonly PendingShoppingAddition[]) => void;
};

export function PendingAdditions({ additions, isChecked, onChange }: PendingAdditionsProps) {
  if (additions.length === 0) return <p className="pv-body-muted">No items added yet.</p>;
  const change = (id: string, part: Partial<PendingShoppingAddition>) =>
    onChange(additions.map((addition) => (addition.id === id ? { ...addition, ...part } : addition)));
  return (
    <ul className="pv-list">
      {additions.map((addition) => {
        const { id, name, matchedIngredientId, remark } = addition;
        const isWrong = isChecked && !isSoundAddition(addition);
        return (
          <li key={id} className="pv-shop-pending" data-invalid={isWrong || undefined}>
            <div className="pv-section-header">
              <div className="pv-row-text">
                <strong>{name}</strong>
                <small>{remark || (matchedIngredientId ? "Food ingredient" : "Other item")}</small>
              </div>
              <IconButton
                aria-label={`Remove ${name} from items ready to add`}
                title="Remove"
                onClick={() => onChange(additions.filter((other) => other.id !== id))}
              >
                <Trash2 />
              </IconButton>
            </div>
            {!matchedIngredientId && (
              <TextField label="Item name" value={name} onChange={(text) => change(id, { name: text })} />
            )}
            <QuantityFields {...addition} onChange={(part) => change(id, part)} />
            {isWrong && (
              <p className="pv-field-error">
                Enter a name and an optional quantity of zero or more; add a unit for a positive quantity.
              </p>
            )}
          </li>
        );
      })}
    </ul>
  );
}
