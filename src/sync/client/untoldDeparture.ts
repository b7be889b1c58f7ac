import { STORAGE_KEYS } from "../../storage/keys";
import { removeStoredValue } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { readSyncClientState } from "./clientState";
import { readSyncServiceCredentials } from "./credentials";
import { tellDeparture } from "./leaving";
import { withSyncEngineLock } from "./syncEngine";

/** Asks a household again that couldn't be told. Its list names this device until then, perhaps as the home device. */
export default function tellAtStart(): undefined {
  withSyncEngineLock(tellUntoldDeparture).catch((error) =>
    console.warn("[Provendi] A household isn't told yet.", error),
  );
}

export async function tellUntoldDeparture(): Promise<void> {
  const credentials = readSyncServiceCredentials(STORAGE_KEYS.untoldDeparture);
  // It may have joined the same household again.
  const isBack = readSyncClientState()?.householdId === credentials?.householdId;
  if (credentials && !isBack) await tellDeparture(credentials);
  else await withStoredData(() => removeStoredValue(STORAGE_KEYS.untoldDeparture));
}
