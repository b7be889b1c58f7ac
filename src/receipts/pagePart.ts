import type { PagePart } from "../shell/pagePart";

export const receiptsPart: PagePart = {
  services: [{ from: "interactive", load: () => import("./resumeReadings") }],
  backup: () => import("./backup"),
};
