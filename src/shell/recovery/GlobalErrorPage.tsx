/*
 * Draws the page that replaces the app after a drawing error, with two ways out. The reload drops
 * the offline files, forgets the last recovery attempt and opens the address anew, in that order.
 * The other button calls `reset`, with which `ErrorBoundary` draws its children again in the same
 * window, so a lasting error brings this page back.
 */
import { useState } from "react";
import { settleWithin } from "../../base/settleWithin";
import { keepWindowValue } from "../../storage/windowStore";
import { PrimaryButton, SecondaryButton, SectionCard } from "../ui";
import { RUNTIME_RECOVERY_MARKER_KEY, reopenPage, resetOfflineFiles } from "./runtimeRecovery";

const LONGEST_RESET_MS = 1800;

/** Stands in place of the page after an error that no screen handled. */
export function GlobalErrorPage({ reset }: { reset: () => void }) {
  const [reloading, setReloading] = useState(false);

  async function reload(): Promise<void> {
    setReloading(true);
    await settleWithin(resetOfflineFiles(), LONGEST_RESET_MS);
    // Otherwise the early script of the page that opens could take a recent attempt of this build
    // for its own and hold back for up to 12 seconds.
    keepWindowValue(RUNTIME_RECOVERY_MARKER_KEY, null);
    reopenPage({ runtimeRecovery: String(Date.now()) });
  }

  return (
    <main className="pv-page" data-theme="fresh" data-device-layout="phone">
      <div className="pv-mobile-surface">
        <div className="pv-screen">
          <SectionCard>
            <h1>Provendi needs a clean reload</h1>
            <p>
              The app could not finish loading. Reloading clears only temporary app files; your pantry, recipes,
              shopping, and household data stay intact.
            </p>
            <PrimaryButton loading={reloading} loadingLabel="Reloading Provendi" onClick={reload}>
              Reload Provendi
            </PrimaryButton>
            <SecondaryButton onClick={reset}>Try this screen again</SecondaryButton>
          </SectionCard>
        </div>
      </div>
    </main>
  );
}
