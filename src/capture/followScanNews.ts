import { hasPendingAutomaticRecipeCaptures } from "../import/queue/queueDatabase";
import { followRecipeQueue } from "../import/queue/queueSignals";
import type { Page } from "../shell/pagePart";
import { type ScanNews, scanNews } from "./scanNews";

/** Only one window tells the news: the one that was used last. */
const NEWS_LOCK = "provendi-scan-news";
/** What comes in while it is on the screen is noted as seen meanwhile. */
const SEEN_WITHIN_MS = 700;

/** Keeps `scanNews` up to date. */
export default function followScanNews(page: Page): () => void {
  let isTeller = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let release = () => {};

  async function tell(): Promise<void> {
    const news = isTeller ? await readNews().catch(() => null) : null;
    page.kept.set(scanNews, isTeller ? news : null);
  }

  function update(): void {
    clearTimeout(timer);
    timer = setTimeout(tell, SEEN_WITHIN_MS);
  }

  function take(steal: boolean): void {
    if (isTeller) return;
    // On an insecure address there are no locks.
    if (!navigator.locks) {
      isTeller = true;
      update();
      return;
    }
    const held = navigator.locks.request(NEWS_LOCK, { steal }, () => {
      isTeller = true;
      update();
      return new Promise<void>((resolve) => {
        release = resolve;
      });
    });
    held.catch(() => {
      isTeller = false;
      page.kept.set(scanNews, null);
    });
  }

  const onFocus = () => take(true);
  window.addEventListener("focus", onFocus);
  take(document.hasFocus());
  const unfollow = followRecipeQueue(update);
  return () => {
    clearTimeout(timer);
    window.removeEventListener("focus", onFocus);
    unfollow();
    release();
  };
}

/** The news that came first. The code that names it comes only where something waits. */
async function readNews(): Promise<ScanNews | null> {
  if (!(await hasPendingAutomaticRecipeCaptures())) return null;
  const { findScanNews } = await import("./history/findScanNews");
  return findScanNews();
}
