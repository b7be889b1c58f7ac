import type { HelpChapter } from "../helpContent";

export const installSyncChapter: HelpChapter = {
  id: "install-sync",
  navLabel: "Install & Sync",
  title: "Install and Connect Devices",
  eyebrow: "PC, phone, and tablet setup",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
