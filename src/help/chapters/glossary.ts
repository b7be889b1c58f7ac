import type { HelpChapter } from "../helpContent";

export const glossaryChapter: HelpChapter = {
  id: "glossary",
  navLabel: "Glossary",
  title: "Provendi Glossary",
  eyebrow: "Names, labels, and abbreviations",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
