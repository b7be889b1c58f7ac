import type { HelpChapter } from "../helpContent";

export const overviewChapter: HelpChapter = {
  id: "overview",
  navLabel: "Overview",
  title: "Provendi Overview",
  eyebrow: "Start here",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
