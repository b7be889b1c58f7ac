import { useState } from "react";
import { listPantryChoices } from "../../pantry/pantryReaders";
import { TextField } from "../../shell/ui";
import type { OwnIngredient } from "../unfinishedReview";

type OwnIngredientFieldsProps = {
  own: OwnIngredient;
  productName: string;
  onChange: (own: OwnIngredient) => void;
};

export function OwnIngredientFields({ own, productName, onChange }: OwnIngredientFieldsProps) {
  const [pantries] = useState(listPantryChoices);
  const choose = (id: string, isChosen: boolean) => {
    const others = own.pantryIds.filter((other) => other !== id);
    onChange({ ...own, pantryIds: isChosen ? [...others, id] : others });
  };
  return (
    <>
      <p className="pv-card-subtitle">
        This creates a household-only ingredient and adds the scanned package to your selected Pantry.
      </p>
      <TextField
        label="Custom ingredient name"
        value={own.name ?? productName}
        onChange={(name) => onChange({ ...own, name })}
      />
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form */}
      <div className="pv-list" role="group" aria-label="Create in one or more pantries">
        {pantries.map(([id, name]) => (
          <label key={id} className="pv-row pv-row-tight">
            <strong>{name}</strong>
            <input
              type="checkbox"
              className="pv-check"
              checked={own.pantryIds.includes(id)}
              onChange={(event) => choose(id, event.target.checked)}
            />
          </label>
        ))}
      </div>
    </>
  );
}
