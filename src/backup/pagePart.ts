import { type PagePart, screenPart } from "../shell/pagePart";

/** The whole kitchen in one file, and back again. */
export const backupPart: PagePart = {
  screens: [
    screenPart({
      id: "data-backup",
      load: () => import("./screen/DataBackupScreen"),
      useProps: (page) => ({
        page,
        loadSubjects: page.backups,
        loadErasures: page.erasures,
        onDataChanged: () => page.refresh(),
        onClose: () => page.goBack(),
      }),
    }),
  ],
  services: [
    { from: "data", load: () => import("./openAnew") },
    { from: "data", load: () => import("./atStart") },
  ],
  upkeep: [{ stage: "clear", run: async () => (await import("./leftovers")).removeLeftovers() }],
  backup: () => import("./backup"),
};
