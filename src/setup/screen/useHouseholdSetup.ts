import { useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { readDeviceProfile } from "../../device/deviceProfile";
import type { Page } from "../../shell/pagePart";
import { findPublicAddress } from "../../shell/publicAddress";
import { checkNow } from "../../shell/updates/webVersionCheck";
import { suggestHouseholdName } from "../../sync/client/deviceNames";
import { createProvendiPairingInvite } from "../../sync/client/devices";
import { createAndShareHousehold, joinAndFetchHousehold } from "../../sync/client/firstExchange";
import { HOUSEHOLD_SCAN_ADDRESS, type HouseholdInvitation } from "../../sync/client/pairingLink";
import { HOUSEHOLD_PAUSED, isSyncAllowedBy } from "../../sync/client/versionGate";
import { normalizePairingCode } from "../../sync/service/pairingCode";

const RECEIVED = "Connection code received. Select Join household to finish connecting this device.";

/** Creates a household or joins one. What was typed and said stays while other steps are shown. */
export function useHouseholdSetup(page: Page, invitation: HouseholdInvitation | null) {
  const [name, setName] = useState(() => suggestHouseholdName(page.device.getState().displayName));
  const [code, setCode] = useState(invitation?.pairingCode ?? "");
  const [status, setStatus] = useState(invitation ? RECEIVED : "");
  const [error, setError] = useState("");
  const [codesMade, setCodesMade] = useState(0);
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);

  /** One at a time. `work` answers with what to say of it. Says whether it was done. */
  const run = async (begun: string, work: () => Promise<string>, failure: string): Promise<boolean> => {
    if (isRunning.current) return false;
    isRunning.current = true;
    setBusy(true);
    setError("");
    setStatus(begun);
    let isDone = false;
    try {
      const release = await checkNow(page);
      if (!isSyncAllowedBy(release, page.device.getState().syncTransport)) {
        throw new Error(HOUSEHOLD_PAUSED[release.state] ?? failure);
      }
      setStatus(await work());
      isDone = true;
    } catch (reason) {
      setStatus("");
      setError(messageOf(reason, failure));
    }
    isRunning.current = false;
    setBusy(false);
    return isDone;
  };

  return {
    name,
    setName,
    code,
    changeCode(typed: string) {
      setCode(normalizePairingCode(typed));
      setError("");
    },
    receive(received: HouseholdInvitation) {
      setCode(received.pairingCode);
      setError("");
      setStatus(RECEIVED);
    },
    status,
    error,
    /** How many codes were made for other devices since the setup was opened. */
    codesMade,
    isBusy,
    async create() {
      const isLinked = page.device.getState().linkedHouseholdId !== undefined;
      const begun = isLinked
        ? "Creating a fresh one-use connection code..."
        : "Creating your household and synchronizing this device...";
      const createAndInvite = async () => {
        // Another window may have been faster.
        if (!readDeviceProfile().linkedHouseholdId) await createAndShareHousehold(name.trim() || undefined);
        await createProvendiPairingInvite();
        const way = "Scan the QR on the other device, or enter the six-character code there. ";
        return `Household ready. ${findPublicAddress() ? way : ""}The code expires after 30 minutes.`;
      };
      const isDone = await run(
        begun,
        createAndInvite,
        "Provendi could not prepare this household. Nothing was removed; please try again.",
      );
      if (isDone) setCodesMade((count) => count + 1);
    },
    join() {
      const join = async () => {
        const isInStep = await joinAndFetchHousehold(code, invitation?.deviceName);
        return isInStep
          ? "Connected. This device has received the household's current information and is ready."
          : "Connected. Provendi will keep downloading the household automatically while this device is online.";
      };
      return run(
        "Joining the household and downloading its pantry, recipes, and shopping information...",
        join,
        "This device could not join the household. Its previous setup has been restored; please check the code and try again.",
      );
    },
    scan() {
      setError("");
      setStatus("Opening the Provendi camera. Point it at the household QR code shown on the household home device.");
      location.assign(HOUSEHOLD_SCAN_ADDRESS);
    },
  };
}

export type HouseholdSetup = ReturnType<typeof useHouseholdSetup>;
