import { withStoredData } from "../../storage/withStoredData";
import { readSyncClientState } from "./clientState";
import { forgetUntoldDeparture, readUntoldDepartures } from "./credentials";
import { tellDeparture } from "./leaving";
import { withSyncEngineLock } from "./syncEngine";

export function tellUntoldDeparture(): Promise<void> {
  return withSyncEngineLock(async () => {
    for (const credentials of readUntoldDepartures()) {
      // It may have joined the same household again.
      const isBack = readSyncClientState()?.householdId === credentials.householdId;
      if (isBack) await withStoredData(() => forgetUntoldDeparture(credentials));
      else await tellDeparture(credentials);
    }
  });
}
