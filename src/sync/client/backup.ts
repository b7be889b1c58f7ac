import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { SYNC_ENGINE_LOCK } from "../../storage/locks";
import type { SubjectBackup } from "../../storage/subjectBackup";
import { forgetSetAsideKitchen } from "./firstDownload";
import { prepareHouseholdDeparture } from "./leaving";

/** A restored device belongs to no household. */
const householdBackup: SubjectBackup = {
  lock: SYNC_ENGINE_LOCK,
  // Half of a kitchen is none to keep, but may be replaced.
  refusal: (work) =>
    work === "restore" || getDeviceStore()?.getItem(STORAGE_KEYS.householdJoinBackup) == null
      ? undefined
      : "This device is still taking over its household's kitchen. Try again when it has finished.",
  beforeRestore() {
    const leave = prepareHouseholdDeparture();
    return async () => {
      await leave();
      await forgetSetAsideKitchen();
    };
  },
};
export default householdBackup;
