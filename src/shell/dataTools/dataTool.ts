import type { ComponentType } from "react";
import type { Page } from "../pagePart";

/** What the latest action came to, for the screen that shows it. */
export type ScreenOutcome = { readonly tone: "info" | "success" | "warning" | "danger"; readonly text: string };

/** What a section tells the screen, which shows the outcome of the latest action. */
export type ToolProps = { onOutcome: (outcome: ScreenOutcome | null) => void };

/** What "Data & Backup" offers for a subject's records: the subject brings it. */
export interface DataTool {
  readonly id: "prices" | "stock";
  readonly title: string;
  readonly subtitle: string;
  readonly Tool: ComponentType<ToolProps & { page: Page }>;
}
