import { useState } from "react";
import { parseTypedAmount } from "../../../base/numbers";
import { normalizePackageQuantity } from "../../../catalogue/units/packageQuantity";
import { getProtectedPantryNameConflict } from "../../../pantry/pantryNames";
import { listPantryChoices, readPantryProfiles } from "../../../pantry/pantryReaders";
import { resolveDefaultStockPantryId } from "../../../pantry/writeTarget";
import { FormDialog, SelectField, TextField, TickField } from "../../../shell/ui";
import { selectedOnEntry } from "../../../shell/ui/selectedOnEntry";
import type { ItemChoice, PlannedItem } from "../stockPlan";

type OwnIngredientDialogProps = { planned: PlannedItem; onClose: () => void; onChoose: (choice: ItemChoice) => void };

const UNITS = [
  ["g", "g — non-liquid"],
  ["ml", "ml — liquid"],
] as const;

/** What no catalogue knows becomes an ingredient of the household's own. */
export function OwnIngredientDialog({ planned, onClose, onChoose }: OwnIngredientDialogProps) {
  const [known] = useState(() => normalizePackageQuantity(planned.quantity, planned.unit));
  const [profiles] = useState(() => readPantryProfiles().value);
  const [pantries] = useState(listPantryChoices);
  const [unit, setUnit] = useState<"g" | "ml">(known?.unit === "ml" ? "ml" : "g");
  const [amount, setAmount] = useState(known && known.unit !== "each" ? String(known.quantity) : "");
  const [pantryIds, setPantryIds] = useState<readonly string[]>(() => [resolveDefaultStockPantryId(profiles)]);
  const [newPantryName, setNewPantryName] = useState("");
  const choose = async () => {
    const conflict = newPantryName.trim() && getProtectedPantryNameConflict(newPantryName.trim(), profiles);
    if (conflict) return conflict;
    if (pantryIds.length === 0 && !newPantryName.trim()) return "Choose a custom pantry or name a new pantry.";
    const quantity = parseTypedAmount(amount);
    if (!(quantity > 0)) {
      return unit === "ml"
        ? "Enter the liquid volume in millilitres before saving this custom Pantry ingredient."
        : "Enter the non-liquid weight in grams before saving this custom Pantry ingredient.";
    }
    onChoose({ action: "add-custom", quantity, unit, pantryIds, newPantryName });
    return undefined;
  };
  return (
    <FormDialog
      title="Save Custom Pantry Ingredient"
      confirmLabel="Save Target"
      failure="The ingredient could not be kept."
      work={choose}
      onClose={onClose}
    >
      <p className="pv-card-subtitle">
        Choose the user pantry or pantries where this new custom ingredient must be saved. Master is protected and is
        not shown here.
      </p>
      <p className="pv-card-subtitle">
        Pantry stock is locked to grams for non-liquids and millilitres for liquids. If the receipt used a count, enter
        the actual weight or volume; Provendi will not guess it.
      </p>
      <TextField {...selectedOnEntry} label="Pantry amount" inputMode="decimal" value={amount} onChange={setAmount} />
      <SelectField label="Pantry unit" value={unit} options={UNITS} onChange={setUnit} />
      {pantries.map(([id, name]) => (
        <TickField
          key={id}
          label={name}
          checked={pantryIds.includes(id)}
          onChange={(isChosen) =>
            setPantryIds(isChosen ? [...pantryIds, id] : pantryIds.filter((other) => other !== id))
          }
        />
      ))}
      <TextField
        label="Add new pantry"
        placeholder="Weekend pantry, Seafood pack, Freezer extras"
        value={newPantryName}
        onChange={setNewPantryName}
      />
    </FormDialog>
  );
}
