import type { HelpChapter } from "../helpContent";

export const cookChapter: HelpChapter = {
  id: "cook",
  navLabel: "Cook",
  title: "Cook",
  eyebrow: "Guided steps, timers, voice, and stock deduction",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
