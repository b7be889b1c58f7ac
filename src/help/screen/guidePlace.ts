import { isRecord } from "../../base/guards";
import { mergeHistoryScreenState, readHistoryIndex } from "../../shell/navigation/historyEntry";

/** Where somebody is in the guide. The browser's history keeps it, an entry for each place. */
export interface GuidePlace {
  readonly chapterId: string;
  /** The entry that was asked for. */
  readonly targetId?: string | undefined;
  /** How the place was left: what stood open, and how far the page was scrolled. */
  readonly left?: { readonly open: readonly string[]; readonly top: number } | undefined;
}

/**
 * The page copies members that it doesn't know into its next entry, so a place also says for which of the page's own
 * entries it was written: elsewhere it means nothing.
 */
export function readPlace(): GuidePlace | null {
  const entry: unknown = history.state;
  const place = isRecord(entry) ? entry.provendiHelpPlace : null;
  if (!isRecord(place) || typeof place.chapterId !== "string") return null;
  if (place.index !== readHistoryIndex(entry)) return null;
  const { targetId, left } = place;
  return {
    chapterId: place.chapterId,
    targetId: typeof targetId === "string" ? targetId : undefined,
    left:
      isRecord(left) && Array.isArray(left.open) && typeof left.top === "number"
        ? { open: left.open.filter((id) => typeof id === "string"), top: left.top }
        : undefined,
  };
}

/** How many entries lie between this one and the one that opened the guide. */
export function readDepth(): number {
  const depth = isRecord(history.state) ? history.state.provendiHelpHistoryDepth : 0;
  return Number.isSafeInteger(depth) && Number(depth) > 0 ? Number(depth) : 0;
}

export function pushPlace(place: GuidePlace): void {
  history.pushState(describeEntry(place, readDepth() + 1), "");
}

export function replacePlace(place: GuidePlace): void {
  history.replaceState(describeEntry(place, readDepth()), "");
}

function describeEntry(place: GuidePlace, depth: number) {
  return {
    ...mergeHistoryScreenState(history.state, "help"),
    provendiHelpHistoryDepth: depth,
    provendiHelpPlace: { ...place, index: readHistoryIndex(history.state) ?? 0 },
  };
}
