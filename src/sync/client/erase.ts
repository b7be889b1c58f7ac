import { type EraseWarning, EraseWarningError } from "../../device/eraseRequest";
import type { Erasure } from "../../shell/pagePart";
import { readSyncClientState } from "./clientState";
import { UnconfirmedDepartureError, unlinkProvendiHousehold } from "./leaving";

/** A household whose server is gone for good must not keep its devices for ever. */
const WITHOUT_SERVICE: EraseWarning = {
  title: "The household does not answer",
  text: "Provendi could not safely remove this device from its household. Reconnect and try again before erasing local data.",
  agreement: "Erase without it. This device may then remain in the household's list.",
};

/** The household has to hear of it first: nobody could take the device out of its list afterwards. */
const leaveBeforeErase: Erasure = { goesFirst: true, run: leave };
export default leaveBeforeErase;

async function leave(accepted: readonly EraseWarning[]): Promise<string | { readonly notice: string } | undefined> {
  if (!readSyncClientState()) return undefined;
  try {
    const withoutService = accepted.includes(WITHOUT_SERVICE);
    const { householdDeleted, remoteRevocation } = await unlinkProvendiHousehold({
      deleteHouseholdIfSole: true,
      withoutService,
    });
    if (remoteRevocation === "unconfirmed") return { notice: "This device may remain in its household's list." };
    return householdDeleted
      ? "The household was deleted because this was its only linked device."
      : "This device was removed from its household.";
  } catch (cause) {
    throw cause instanceof UnconfirmedDepartureError ? new EraseWarningError(WITHOUT_SERVICE, { cause }) : cause;
  }
}
