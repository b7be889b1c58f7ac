import type { HelpChapter } from "../helpContent";

export const homeChapter: HelpChapter = {
  id: "home",
  navLabel: "Home",
  title: "Home",
  eyebrow: "Dashboard and recommendations",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
