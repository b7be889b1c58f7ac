import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createImportQueue, type ImportQueuePageState } from "./importQueue";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function openQueue() {
  let state: ImportQueuePageState = {
    ready: true,
    reviewing: false,
    currentImportRecipeId: null,
    reviewBusy: false,
    navigationPending: false,
    otherWorkOpen: false,
  };
  const events: string[] = [];
  let notice: { text: string; onReviewNext?: () => void } | null = null;
  let refuses = false;
  const queue = createImportQueue({
    getState: () => state,
    open(id) {
      if (refuses) return false;
      events.push(`open ${id}`);
      state = { ...state, reviewing: true, currentImportRecipeId: id };
      return true;
    },
    offer: (id) => void events.push(`offer ${id}`),
    show: (shown) => {
      notice = shown;
    },
  });
  return {
    queue,
    events,
    notice: () => notice,
    change(patch: Partial<ImportQueuePageState>, isRefused = false) {
      state = { ...state, ...patch };
      refuses = isRefused;
      // This matches the queue's retry interval, so one change means exactly one attempt while the
      // timer runs.
      vi.advanceTimersByTime(250);
    },
  };
}

test("two recipes wait for who is cooking; then one opens, and the other is offered once and whenever it is asked for", () => {
  const { queue, events, notice, change } = openQueue();
  change({ otherWorkOpen: true });
  queue.add(["a", "b"]);
  // A recipe that is already waiting isn't queued twice.
  queue.add(["a"]);
  expect(events).toEqual([]);
  expect(notice()?.text).toContain("Finish or close your current task");
  change({ otherWorkOpen: false });
  change({});
  change({ navigationPending: true });
  // The user keeps reviewing.
  change({ navigationPending: false });
  // The pending navigation only replaced the notice; the pair of a and b was already offered, so
  // later attempts don't ask again.
  change({});
  expect(events).toEqual(["open a", "offer b"]);
  // Asking by hand forgets the remembered pair, which is why the same offer appears a second time.
  notice()?.onReviewNext?.();
  expect(events).toEqual(["open a", "offer b", "offer b"]);
  change({ reviewing: false, currentImportRecipeId: null });
  expect(events.at(-1)).toBe("open b");
  expect(notice()).toBeNull();
  expect(vi.getTimerCount()).toBe(0);
  // The queue remembers that a was handled, so sending it again adds no fifth event.
  queue.add(["a"]);
  expect(events).toHaveLength(4);
});

test("a recipe that the page refuses at the last moment goes on waiting", () => {
  const { queue, events, change } = openQueue();
  change({}, true);
  queue.add(["a"]);
  change({}, true);
  expect(events).toEqual([]);
  change({});
  expect(events).toEqual(["open a"]);
});
