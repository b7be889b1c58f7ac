import { useState } from "react";
import { messageOf } from "../../base/errors";
import { useSaving } from "../../shell/ui";
import { coverUnseen } from "../../shell/ui/coverUnseen";

/** What all steps of a dialog share: one change is saved at a time, and the dialog says what came of it. */
export interface StepWork {
  readonly isSaving: boolean;
  /** Runs one change. `begin` is for one during which the dialog goes on. */
  readonly run: (failure: string, work: () => Promise<unknown>, begin?: ReturnType<typeof useSaving>[1]) => void;
  readonly error: string;
  readonly notice: string;
  readonly say: (notice: string) => void;
}

export function useStepWork(onBegin?: () => void): StepWork {
  const [isSaving, save] = useSaving();
  const [error, setError] = useState("");
  const [notice, say] = useState("");
  const run: StepWork["run"] = (failure, work, begin = save) => {
    const pressedAt = performance.now();
    const workOn = async () => {
      await work();
      // The next step has its buttons where this one had them, and so has what lies below the dialog.
      coverUnseen(pressedAt);
    };
    setError("");
    onBegin?.();
    void begin(begin === save ? workOn : work, (cause) => setError(messageOf(cause, failure)));
  };
  return { isSaving, run, error, notice, say };
}
