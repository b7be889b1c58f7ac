/** A draft that is kept until its review ends. */
export interface KeptDraft {
  readonly id: string;
  readonly bytes: number;
  readonly storedAt: number;
}

/** The longest request that asks for an import, and the longest draft. */
export const MOST_DRAFT_BYTES = 12_582_912;
const MOST_BYTES = 8 * MOST_DRAFT_BYTES;
const MOST_DRAFTS = 30;

export function measureDraft(serialized: string): number {
  const bytes = new TextEncoder().encode(serialized).length;
  if (bytes > MOST_DRAFT_BYTES) {
    throw new Error("This recipe and its original photos exceed 12 MB. Use fewer or smaller photos.");
  }
  return bytes;
}

/** The drafts that go to make room for another one: the oldest first, and no more than needed. */
export function findDraftsInTheWay(kept: readonly KeptDraft[], bytes: number): string[] {
  const oldestFirst = [...kept].sort((a, b) => a.storedAt - b.storedAt);
  let count = kept.length;
  let total = kept.reduce((sum, draft) => sum + draft.bytes, bytes);
  const leaving: string[] = [];
  for (const draft of oldestFirst) {
    if (count < MOST_DRAFTS && total <= MOST_BYTES) break;
    leaving.push(draft.id);
    count -= 1;
    total -= draft.bytes;
  }
  return leaving;
}
