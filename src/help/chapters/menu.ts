import type { HelpChapter } from "../helpContent";

export const menuChapter: HelpChapter = {
  id: "menu",
  navLabel: "Menu",
  title: "Menu and Settings",
  eyebrow: "App-wide tools and preferences",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
