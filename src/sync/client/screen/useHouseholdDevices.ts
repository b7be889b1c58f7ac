import { useCallback, useEffect, useRef, useState } from "react";
import type { ListedDevice } from "../../service/protocol";
import { listProvendiHouseholdDevices } from "../devices";
import { isFirstDownloadOpen } from "../firstDownload";
import { syncProvendiHousehold } from "../householdSync";
import { describeSyncError } from "../syncEngine";

export interface HouseholdDevicesLoadState {
  /** The last ones received. */
  readonly devices: readonly ListedDevice[];
  readonly status: "idle" | "loading" | "success" | "error";
  readonly errorMessage: string;
}

const NOTHING: HouseholdDevicesLoadState = { devices: [], status: "idle", errorMessage: "" };

/** How soon a device that joins is seen where its code is shown. */
const WATCH_EVERY_MS = 5000;

interface HouseholdDevicesOptions {
  readonly isWanted: boolean;
  readonly isExpecting: boolean;
  /** Each exchange that succeeds shows that the household can be asked. */
  readonly lastSyncAt?: string | undefined;
}

/** The household's devices, asked for anew whenever somebody comes back to the page, and while a new one is expected. */
export function useHouseholdDevices({ isWanted, isExpecting, lastSyncAt }: HouseholdDevicesOptions) {
  const [state, setState] = useState(NOTHING);
  const request = useRef(0);

  const load = useCallback(async () => {
    request.current += 1;
    const own = request.current;
    const show = (next: (now: HouseholdDevicesLoadState) => HouseholdDevicesLoadState) => {
      if (own === request.current) setState(next);
    };
    show(({ devices }) => ({ devices, status: "loading", errorMessage: "" }));
    try {
      const devices = await listProvendiHouseholdDevices();
      show(() => ({ devices, status: "success", errorMessage: "" }));
      // The service answers again. Whoever has just joined shouldn't wait for the next exchange that is due.
      if (isFirstDownloadOpen()) syncProvendiHousehold().catch(() => undefined);
    } catch (error) {
      show(({ devices }) => ({ devices, status: "error", errorMessage: describeSyncError(error) }));
    }
  }, []);

  useEffect(() => {
    if (!isWanted) return;
    window.addEventListener("focus", load);
    return () => {
      window.removeEventListener("focus", load);
      // What is still on its way is dropped.
      request.current += 1;
      setState(NOTHING);
    };
  }, [isWanted, load]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each exchange is a reason to ask again
  useEffect(() => {
    if (isWanted) load();
  }, [isWanted, lastSyncAt, load]);

  useEffect(() => {
    if (!isWanted || !isExpecting) return;
    const timer = setInterval(() => document.visibilityState === "visible" && load(), WATCH_EVERY_MS);
    return () => clearInterval(timer);
  }, [isWanted, isExpecting, load]);

  return { state, load };
}
