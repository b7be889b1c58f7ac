import { toPlainWords } from "../base/text";

export type HelpTargetKind =
  | "walkthrough"
  | "quick-start"
  | "primer"
  | "flow"
  | "capability"
  | "process"
  | "control"
  | "field"
  | "glossary"
  | "command";

const LONGEST_SLUG = 112;

/** The element that shows an entry. The spoken commands of a group share the one of their group's title. */
export function helpTargetId(chapterId: string, kind: HelpTargetKind, name: string): string {
  const slug = toPlainWords(name).replaceAll(" ", "-").slice(0, LONGEST_SLUG);
  return `help-${chapterId}-${kind}-${slug}`;
}

/** The element that a chapter begins with. */
export function chapterTargetId(chapterId: string): string {
  return `help-${chapterId}-top`;
}

/** The name of a field for `helpTargetId`: several groups may have one of the same label. */
export function fieldTargetName(groupTitle: string, label: string): string {
  return `${groupTitle}-${label}`;
}
