import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { SYNC_ENGINE_LOCK } from "../../storage/locks";
import type { SubjectBackup } from "../../storage/subjectBackup";
import { prepareHouseholdDeparture } from "./leaving";

/** A restored device belongs to no household. */
const householdBackup: SubjectBackup = {
  lock: SYNC_ENGINE_LOCK,
  refusal: () =>
    getDeviceStore()?.getItem(STORAGE_KEYS.householdJoinBackup) == null
      ? undefined
      : "This device is still taking over its household's kitchen. Try again when it has finished.",
  beforeRestore: prepareHouseholdDeparture,
};
export default householdBackup;
