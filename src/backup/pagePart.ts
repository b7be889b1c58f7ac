import type { DataTool } from "../shell/dataTools/dataTool";
import { type KeptValue, useKept } from "../shell/kept";
import { layerPart, type PagePart, screenPart } from "../shell/pagePart";
import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";
import { erasureTrouble, isErasureUnfinished } from "./unfinishedErasure";

declare module "../shell/pagePart" {
  interface PageActions {
    /** Opens Data & Backup at one of its tools. */
    openDataTool(id: DataTool["id"]): void;
  }
}

const openedTool: KeptValue<DataTool["id"] | null> = { initial: null, resetBy: "any" };

/** The whole kitchen in one file, and back again. */
export const backupPart: PagePart = {
  screens: [
    screenPart({
      id: "data-backup",
      load: () => import("./screen/DataBackupScreen"),
      useProps: (page) => ({
        page,
        openedTool: useKept(page, openedTool)[0],
        loadSubjects: page.backups,
        loadErasures: page.erasures,
        onDataChanged: () => page.refresh(),
        onClose: () => page.goBack(),
      }),
    }),
  ],
  notices: [
    layerPart({
      id: "unfinished-erasure",
      load: () => import("../shell/ui/UnreadableRecords"),
      useProps(page) {
        const [message] = useKept(page, erasureTrouble);
        return message ? { title: "This device isn't erased", message } : null;
      },
    }),
  ],
  services: [
    { from: "data", load: () => import("./openAnew") },
    {
      from: "data",
      load: async () => (isErasureUnfinished() ? import("./finishErasure") : { default: () => undefined }),
    },
    {
      from: "data",
      // Only a device whose restore was cut off needs the code for it.
      load: async () =>
        getDeviceStore()?.getItem(STORAGE_KEYS.unfinishedRestore) == null
          ? { default: () => undefined }
          : import("./atStart"),
    },
  ],
  upkeep: [{ stage: "clear", run: async () => (await import("./leftovers")).removeLeftovers() }],
  actions: (page) => ({
    openDataTool(id) {
      page.kept.set(openedTool, id);
      page.navigateToScreen("data-backup");
    },
  }),
  backup: () => import("./backup"),
};
