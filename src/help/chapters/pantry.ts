import type { HelpChapter } from "../helpContent";

export const pantryChapter: HelpChapter = {
  id: "pantry",
  navLabel: "Pantry",
  title: "Pantry",
  eyebrow: "Ingredient membership and stock",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
