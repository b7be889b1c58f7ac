import { createStore } from "zustand/vanilla";
import { isRecord, isText } from "../../../base/guards";
import type { KeptValue } from "../../kept";

/** What keeps a recipe that was sent here from being reviewed at once, and the way to it. */
export interface ImportQueueNotice {
  readonly text: string;
  /** Offers it in place of the open review. */
  readonly onReviewNext?: () => void;
}

export const importQueueNotice: KeptValue<ImportQueueNotice | null> = { initial: null };

/** The drafts that the browser extension has sent through the Windows app, until the queue takes them. */
export const sentRecipes = createStore<readonly string[]>(() => []);

let isListening = false;

/** Says whether there is an app that may send some. It may do so before the page can open any. */
export function hearSentRecipes(): boolean {
  const webview = typeof window === "undefined" ? undefined : window.chrome?.webview;
  if (!webview) return false;
  if (!isListening) webview.addEventListener("message", (event) => hear((event as MessageEvent).data));
  isListening = true;
  return true;
}

function hear(data: unknown): void {
  if (!isRecord(data) || data.type !== "provendi-clipwell-import") return;
  const { importRecipeId: id } = data;
  if (isText(id) && /^[A-Za-z0-9._:-]{1,200}$/.test(id)) sentRecipes.setState((ids) => [...ids, id], true);
}
