import type { HelpChapter } from "../helpContent";

export const connectionsChapter: HelpChapter = {
  id: "connections",
  navLabel: "Connections",
  title: "Connections & accounts",
  eyebrow: "Set up once on each device",
  summary: "",
  processes: [],
  controls: [],
  figures: [],
  remember: [],
};
