import { useEffect, useEffectEvent, useState } from "react";
import { messageOf } from "../base/errors";
import { clampRecipeServings } from "../settings/householdSettings";
import { NumberInput } from "../shell/ui";

/** Every save works out all recipes anew, and "12" is a "1" on the way. */
const PAUSE_MS = 600;

type ServingsFieldProps = {
  servings: number;
  onChange: (servings: number) => Promise<void>;
  /** With why the number could not be saved. */
  onFailure: (message: string) => void;
};

/** For how many people the household cooks. Saved when typing pauses, and when the field is left. */
export function ServingsField({ servings, onChange, onFailure }: ServingsFieldProps) {
  const [typed, setTyped] = useState<number>();
  const save = useEffectEvent(async () => {
    try {
      if (typed !== undefined && typed !== servings) await onChange(typed);
    } catch (error) {
      onFailure(messageOf(error, "The number of people could not be saved. Try again."));
    }
    // What is stored shows again, unless more was typed meanwhile.
    setTyped((latest) => (latest === typed ? undefined : latest));
  });

  useEffect(() => {
    if (typed === undefined) return;
    const timer = setTimeout(() => save(), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  useEffect(() => () => void save(), []);

  return (
    <label className="pv-inline-field">
      Cooking for
      <NumberInput
        className="pv-input pv-number-input"
        min={1}
        max={1000}
        step={1}
        value={typed ?? servings}
        onChange={(number) => setTyped(clampRecipeServings(number))}
        onBlur={() => save()}
      />
    </label>
  );
}
