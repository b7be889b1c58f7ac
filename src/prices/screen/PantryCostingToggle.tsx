import { useState } from "react";
import { messageOf } from "../../base/errors";
import { ActionButtonSecondary } from "../../shell/ui";
import type { Costing } from "../costing";
import { listCostingPantryIds } from "../costingPantries";

type PantryCostingToggleProps = {
  pantry: { readonly id: string; readonly name: string };
  costing: Costing;
  onChange: (pantryId: string, included: boolean) => Promise<void>;
};

/** Whether the ingredients of a pantry are costed. */
export function PantryCostingToggle({ pantry: { id, name }, costing, onChange }: PantryCostingToggleProps) {
  const [error, setError] = useState("");
  const settings = { costingEnabled: costing.enabled, costingPantryIds: [...costing.pantryIds] };
  const isOn = listCostingPantryIds(settings, costing.pantryProfiles).includes(id);
  return (
    <>
      <ActionButtonSecondary
        className="pv-compact"
        aria-pressed={isOn}
        aria-label={`${isOn ? "Turn off" : "Turn on"} costing for ${name}`}
        onClick={() => {
          setError("");
          onChange(id, !isOn).catch((failure) => setError(messageOf(failure, "Costing could not be changed.")));
        }}
      >
        {isOn ? "Costing on" : "Costing off"}
      </ActionButtonSecondary>
      {error && (
        <small className="pv-field-error" role="alert">
          {error}
        </small>
      )}
    </>
  );
}
