import type { ComponentType } from "react";
import type { Page } from "../../shell/pagePart";
import type { ToolProps } from "./ToolSection";

/** What "Data & Backup" offers for a subject's records: the subject brings it. */
export interface DataTool {
  readonly id: "prices" | "stock";
  readonly title: string;
  readonly subtitle: string;
  readonly Tool: ComponentType<ToolProps & { page: Page }>;
}
