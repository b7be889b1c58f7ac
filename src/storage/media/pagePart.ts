import type { PagePart } from "../../shell/pagePart";
import { getDeviceStore } from "../deviceStore";
import { STORAGE_KEYS } from "../keys";

/** While a device takes over its household's kitchen, its own one may still come back, with its pictures. */
const clear = (run: () => Promise<unknown>) => ({
  stage: "clear" as const,
  run: async () => getDeviceStore()?.getItem(STORAGE_KEYS.householdJoinBackup) ?? run(),
});

/** Nothing to show: the upkeep of the household's pictures. */
export const mediaPart: PagePart = {
  upkeep: [
    { stage: "move", run: async () => (await import("./vault/moveIntoVault")).purgeRetiredShoppingCaptureMedia() },
    { stage: "move", run: async () => (await import("./vault/moveIntoVault")).migrateLegacyRecipeMediaToVault() },
    clear(async () => (await import("./detachedMedia")).runDetachedMediaCleanup()),
    clear(async () => (await import("./records/unusedPictures")).removeUnusedRecipePictures()),
    clear(async () => (await import("./records/mediaHousekeeping")).runRecipeMediaHousekeeping()),
  ],
};
