import type { HelpChapter } from "../helpContent";

export const recipesChapter: HelpChapter = {
  id: "recipes",
  navLabel: "Recipes",
  title: "Recipes and RIC",
  eyebrow: "Library, availability, review, and source",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
