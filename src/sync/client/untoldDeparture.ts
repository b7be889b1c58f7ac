import { withStoredData } from "../../storage/withStoredData";
import { readSyncClientState } from "./clientState";
import { forgetUntoldDeparture, readUntoldDepartures } from "./credentials";
import { tellDeparture } from "./leaving";
import { withSyncEngineLock } from "./syncEngine";

/** Tells the households again that couldn't be told. Their lists name this device until then, perhaps as the home device. */
export default function tellAtStart(): undefined {
  withSyncEngineLock(tellUntoldDeparture).catch((error) =>
    console.warn("[Provendi] A household isn't told yet.", error),
  );
}

export async function tellUntoldDeparture(): Promise<void> {
  for (const credentials of readUntoldDepartures()) {
    // It may have joined the same household again.
    const isBack = readSyncClientState()?.householdId === credentials.householdId;
    if (isBack) await withStoredData(() => forgetUntoldDeparture(credentials));
    else await tellDeparture(credentials);
  }
}
