import type { Erasure } from "../../shell/pagePart";
import { readSyncClientState } from "./clientState";
import { UnconfirmedDepartureError, unlinkProvendiHousehold } from "./leaving";

const REFUSED =
  "Provendi could not safely remove this device from its household. Reconnect and try again before erasing local data.";

/** The household has to hear of it first: nobody could take the device out of its list afterwards. */
const leaveBeforeErase: Erasure = { goesFirst: true, run: leave };
export default leaveBeforeErase;

async function leave(): Promise<string | undefined> {
  if (!readSyncClientState()) return undefined;
  try {
    const { householdDeleted } = await unlinkProvendiHousehold({ deleteHouseholdIfSole: true });
    return householdDeleted
      ? "The household was deleted because this was its only linked device."
      : "This device was removed from its household.";
  } catch (cause) {
    throw cause instanceof UnconfirmedDepartureError ? new Error(REFUSED, { cause }) : cause;
  }
}
