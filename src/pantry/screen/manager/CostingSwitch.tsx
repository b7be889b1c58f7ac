import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { TickField } from "../../../shell/ui";

type CostingSwitchProps = { enabled: boolean; onChange: (enabled: boolean) => Promise<void> };

/** Whether the household sees what its food costs. */
export function CostingSwitch({ enabled, onChange }: CostingSwitchProps) {
  const [error, setError] = useState("");
  return (
    <>
      <TickField
        label="Enable costing"
        checked={enabled}
        onChange={(checked) => {
          setError("");
          onChange(checked).catch((failure) => setError(messageOf(failure, "Costing could not be changed.")));
        }}
      />
      {error && (
        <small className="pv-field-error" role="alert">
          {error}
        </small>
      )}
    </>
  );
}
