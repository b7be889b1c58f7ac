import { useCallback, useRef, useState } from "react";

type Save = (work: () => Promise<unknown>, onFailure: (error: unknown) => void) => Promise<void>;

/** Most saves are over before anybody could read that they are under way. */
const SHOWN_AFTER_MS = 150;

/**
 * For all that saves: `save` runs one piece of work, and does nothing while an earlier one is under way. `isSaving` is
 * for the controls that have to show it. That something is saved is said by the work itself, after its `await`.
 * `save` stays the same function.
 */
export function useSaving(): readonly [isSaving: boolean, save: Save] {
  const [isSaving, setSaving] = useState(false);
  const isRunning = useRef(false);
  const save = useCallback<Save>(async (work, onFailure) => {
    if (isRunning.current) return;
    isRunning.current = true;
    const timer = setTimeout(() => setSaving(true), SHOWN_AFTER_MS);
    try {
      await work();
    } catch (error) {
      onFailure(error);
    }
    clearTimeout(timer);
    isRunning.current = false;
    setSaving(false);
  }, []);
  return [isSaving, save];
}
