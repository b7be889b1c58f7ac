import { useEffect, useEffectEvent, useState } from "react";
import { type SyncTransport, updateDeviceProfile } from "../../../device/deviceProfile";
import type { WebVersionStatus } from "../../../shell/release";
import { type Say, useScreenMessage } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { readSyncClientState } from "../clientState";
import { isHouseholdRecoveryDamaged } from "../recoveryMarkers";
import { describeSyncError } from "../syncEngine";
import { isSyncAllowedBy } from "../versionGate";

const PAUSED =
  "Household sync is paused until this device confirms the current Provendi build. Reload when an update is offered.";

const REFUSED = "That could not be done. The household's card says why.";

/** What is done and said on the screen. `lastError` is what the household's card says. What an action answers is shown in place of `done`. */
export function useHouseholdActions(release: WebVersionStatus, transport: SyncTransport, lastError?: string) {
  const [outcome, say] = useScreenMessage();
  const forgetRefusal = useEffectEvent(() => outcome?.text === REFUSED && say(""));
  useEffect(() => {
    if (!lastError) forgetRefusal();
  }, [lastError]);
  const [running, setRunning] = useState<string | null>(null);
  const [isRecoveryDamaged, setRecoveryDamaged] = useState(isHouseholdRecoveryDamaged);
  const isAllowed = isSyncAllowedBy(release, transport);

  /** `refused` is said in place of a reason that stands in the household's card already. */
  async function work(action: () => Promise<unknown>, done: string, refused: Parameters<Say>): Promise<void> {
    say("");
    try {
      const answer = await action();
      say(typeof answer === "string" ? answer : done);
    } catch (error) {
      const reason = describeSyncError(error);
      if (readSyncClientState()?.lastError === reason) say(...refused);
      else say(reason, "danger");
    }
    setRecoveryDamaged(isHouseholdRecoveryDamaged());
  }

  /** `name` tells whose control shows that it works. */
  async function run(name: string, action: () => Promise<unknown>, done: string): Promise<void> {
    if (running) return;
    setRunning(name);
    // The reason stands right above "Sync now".
    await work(action, done, [name === "sync" ? "" : REFUSED, "danger"]);
    setRunning(null);
  }

  const save = (action: () => Promise<unknown>, done: string) => work(action, done, [done]);

  return {
    outcome,
    say,
    running,
    isAllowed,
    isRecoveryDamaged,
    run,
    /** For what only the build that the server serves may do. */
    runIfCurrent: (name: string, action: () => Promise<unknown>, done: string) =>
      isAllowed ? run(name, action, done) : Promise.resolve(say(PAUSED, "danger")),
    /** Leaving exchanges nothing. It has to be possible where no server answers any more. */
    runUnlessOutdated: (name: string, action: () => Promise<unknown>, done: string) =>
      release.state === "update-available" ? Promise.resolve(say(PAUSED, "danger")) : run(name, action, done),
    /**
     * For what is saved in passing: whoever leaves a field by pressing a button must not find it disabled. It is saved on
     * this device, whatever the household says.
     */
    save,
    saveProfile: (patch: Parameters<typeof updateDeviceProfile>[0], done: string) =>
      save(() => withStoredData(() => updateDeviceProfile(patch)), done),
  };
}

export type HouseholdActions = ReturnType<typeof useHouseholdActions>;
