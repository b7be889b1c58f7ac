import { takeUpForm, type UnfinishedForm } from "../storage/unfinishedForms";
import { isPrimaryScreen } from "./navigation/screens";
import type { Page } from "./pagePart";

/**
 * Opens the form of this kind that the browser's end left open. An address that leads to something else, such as the
 * review of an import, comes first: then the form waits for the next start.
 */
export function resumeForm<Content>(
  page: Page,
  kind: string,
  isSound: (content: unknown) => content is Content,
  open: (form: UnfinishedForm<Content>) => void,
): void {
  const isFree = () => isPrimaryScreen(page.route.getState().activeScreen);
  if (!isFree()) return;
  takeUpForm(kind, isSound).then(
    (form) => form && open(form),
    (error) => console.warn("[Provendi] What was typed could not be opened again.", error),
  );
}
