import type { PlainRecord } from "../../base/guards";

/** Whether the page runs inside the Android app, which sets this before the page begins. */
export function isAndroidShell(): boolean {
  return (globalThis as PlainRecord).ProvendiAIConnectionMode === "android";
}
