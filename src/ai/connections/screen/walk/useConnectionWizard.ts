/*
 * Holds the walk's progress and whether it is open, and gives the wizard's components their moves.
 * Progress goes to lasting storage and the open state to the window's own store. Each move passes
 * through save, which updates the screen at once, stores in the background and scrolls to the
 * guide. A failed write raises a warning but doesn't stop the walk.
 */
import { useEffect, useState } from "react";
import { keepWindowValue, readWindowValue, requireWindowValue } from "../../../../storage/windowStore";
import { CLIPWELL_INSTALL_ADDRESS } from "../../clipwellAddress";
import {
  type ConnectionWizardProgress,
  normalizeConnectionWizardProgress,
  passStep,
  readConnectionWizardProgress,
  saveConnectionWizardProgress,
} from "../../walk/connectionWizardProgress";
import { CONNECTION_WIZARD_STEPS, type ConnectionWizardStep } from "../../walk/connectionWizardSteps";

/** The window keeps the walk open over a reload, and over a sign-in on another page. */
export const CONNECTION_WIZARD_ACTIVE_KEY = "provendi:device:connection-wizard:active:v1";
export const CONNECTION_WIZARD_GUIDE_ID = "provendi-connection-wizard-guide";

/** The walk through the connections. `restoreActive` says that the screen wasn't opened for one service. */
export function useConnectionWizard(restoreActive: boolean) {
  const [progress, setProgress] = useState(readConnectionWizardProgress);
  const [isActive, setActive] = useState(
    () => restoreActive && readWindowValue(CONNECTION_WIZARD_ACTIVE_KEY) === "true",
  );
  const [storageWarning, setStorageWarning] = useState(false);
  useEffect(() => {
    // Opening the screen for one service ends the walk, also when the flag changes after mounting,
    // and clears the window's record so that a reload doesn't reopen it.
    if (restoreActive) return;
    setActive(false);
    keepWindowValue(CONNECTION_WIZARD_ACTIVE_KEY, null);
  }, [restoreActive]);

  // Builds without its address know nothing of the extension. A stored record keeps its name.
  const steps = CONNECTION_WIZARD_STEPS.filter(({ id }) => id !== "clipwell" || CLIPWELL_INSTALL_ADDRESS);
  const ids = steps.map(({ id }) => id);
  // A stored "clipwell" in a build without the address becomes "manual-ai". The stored progress
  // stays as it is until the next move.
  const step: ConnectionWizardStep = ids.includes(progress.step) ? progress.step : "manual-ai";

  const save = (changed: ConnectionWizardProgress) => {
    const next = normalizeConnectionWizardProgress({ ...changed, updatedAt: "" }, new Date().toISOString());
    // Set before the write settles, so the next step appears even if storing fails.
    setProgress(next);
    saveConnectionWizardProgress(next).then(
      () => setStorageWarning(false),
      () => setStorageWarning(true),
    );
    showGuide();
  };
  const { reviewed, deferred } = progress;
  return {
    steps,
    step,
    reviewed,
    deferred,
    isActive,
    isRemembered: step !== "welcome" || reviewed.length > 0 || deferred.length > 0,
    storageWarning,
    open() {
      setActive(true);
      try {
        requireWindowValue(CONNECTION_WIZARD_ACTIVE_KEY, "true");
      } catch {
        // The walk is already open by now; only its return after a reload is in doubt.
        setStorageWarning(true);
      }
      showGuide();
    },
    close() {
      setActive(false);
      keepWindowValue(CONNECTION_WIZARD_ACTIVE_KEY, null);
      showGuide();
    },
    go: (to: ConnectionWizardStep) => save({ ...progress, step: to }),
    // The step on screen replaces the stored one, so passing on starts from what the user sees.
    next: (isDeferred = false) => save(passStep({ ...progress, step }, ids, isDeferred)),
    showGuide,
  };
}

export type ConnectionWizardController = ReturnType<typeof useConnectionWizard>;

function showGuide(): void {
  // Waits for a frame so that the new step can be drawn before the card is looked up.
  requestAnimationFrame(() => showAtTop(document.getElementById(CONNECTION_WIZARD_GUIDE_ID)));
}

export function showAtTop(element: HTMLElement | null | undefined): void {
  element?.scrollIntoView({ block: "start", behavior: "instant" });
  // The scroll is done above, so focusing mustn't move the page again. The card's tabIndex of -1
  // is what lets it take focus.
  element?.focus({ preventScroll: true });
}
