import type { PagePart } from "../../shell/pagePart";

/** Nothing to show: the upkeep of the household's pictures. */
export const mediaPart: PagePart = {
  upkeep: [
    { stage: "move", run: async () => (await import("./vault/moveIntoVault")).purgeRetiredShoppingCaptureMedia() },
    { stage: "move", run: async () => (await import("./vault/moveIntoVault")).migrateLegacyRecipeMediaToVault() },
    { stage: "clear", run: async () => (await import("./detachedMedia")).runDetachedMediaCleanup() },
    { stage: "clear", run: async () => (await import("./records/unusedPictures")).removeUnusedRecipePictures() },
    { stage: "clear", run: async () => (await import("./records/mediaHousekeeping")).runRecipeMediaHousekeeping() },
  ],
};
