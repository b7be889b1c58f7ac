import { useEffect, useEffectEvent, useState } from "react";
import { clampRecipeServings } from "../settings/householdSettings";
import { NumberInput } from "../shell/ui";

/** Every save works out all recipes anew, and "12" is a "1" on the way. */
const PAUSE_MS = 600;

type ServingsFieldProps = { servings: number; onChange: (servings: number) => void };

/** For how many people the household cooks. Saved when typing pauses, and when the field is left. */
export function ServingsField({ servings, onChange }: ServingsFieldProps) {
  const [typed, setTyped] = useState<number>();
  const save = useEffectEvent(() => {
    try {
      if (typed !== undefined && typed !== servings) onChange(typed);
    } catch {
      // The field shows again what is stored.
    }
    setTyped(undefined);
  });

  useEffect(() => {
    if (typed === undefined) return;
    const timer = setTimeout(() => save(), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  useEffect(() => () => save(), []);

  return (
    <label className="pv-inline-field">
      Cooking for
      <NumberInput
        className="pv-input pv-number-input"
        min={1}
        max={1000}
        step={1}
        value={typed ?? servings}
        onChange={(event) => setTyped(clampRecipeServings(event.target.value))}
        onBlur={() => save()}
      />
    </label>
  );
}
