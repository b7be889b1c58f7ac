import type { PagePart } from "../shell/pagePart";

export const receiptsPart: PagePart = {
  backup: () => import("./backup"),
};
