import type { HelpChapter } from "../helpContent";

export const shopChapter: HelpChapter = {
  id: "shop",
  navLabel: "Shop",
  title: "Shop",
  eyebrow: "Shopping, purchase history, and restocking",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
