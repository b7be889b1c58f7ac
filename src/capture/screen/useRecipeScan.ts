import { useCallback, useEffect, useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { createPrefixedId } from "../../base/ids";
import { findRecipePageLimit, readChosenRecipeReader } from "../../import/queue/captureReader";
import { enqueueAutomaticRecipeCapture } from "../../import/queue/enqueueCapture";
import { assertDataEpochCurrent, readDataEpoch } from "../../storage/dataEpoch";
import { prepareRecipePage } from "../../storage/media/imagePreparation";
import type { PendingRecipePhoto } from "../../storage/media/records/mediaForms";
import { type KeptPages, openKeptPages } from "../scan/keptPages";
import { resolveCapturePageLimit } from "../scan/pageLimit";

interface RecipeScan {
  /** Its capture will be known by it. A scan that was handed on before and changed since is another capture. */
  readonly id: string;
  readonly pages: readonly PendingRecipePhoto[];
  /** The queue has it. */
  readonly isSubmitted: boolean;
  readonly wasAttempted: boolean;
}

const createScan = (pages: readonly PendingRecipePhoto[] = []): RecipeScan => ({
  id: createPrefixedId("capture-recipe"),
  pages,
  isSubmitted: false,
  wasAttempted: false,
});

const DATA_CHANGED = "Device data changed. Close Scan and open it again before adding photos.";
const NOT_KEPT =
  "Your device could not store this photo. Free some space, and keep Provendi open until you have finished the recipe.";

/** The pages of one recipe, from the first photo until the queue has them. */
export function useRecipeScan(bookId: string | undefined) {
  const [scan, setScan] = useState(createScan);
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState("");
  const [limit, setLimit] = useState(() => resolveCapturePageLimit());
  const epoch = useRef("");
  const kept = useRef<KeptPages>(null);
  /** The same as the state, for work that waits: also whether any is under way, before it is drawn. */
  const latest = useRef(scan);
  const isAtWork = useRef(false);
  /** Until the pages of an earlier window are there, if it has left any. */
  const opening = useRef<Promise<void>>(undefined);

  const show = useCallback((next: RecipeScan) => {
    latest.current = next;
    setScan(next);
  }, []);

  /** For changes after which fewer pages are to be kept. */
  const change = (next: RecipeScan) => {
    show(next);
    kept.current?.keep(next.isSubmitted ? [] : next.pages).catch(() => undefined);
  };

  useEffect(() => {
    let isOpen = true;
    epoch.current = readDataEpoch();
    findRecipePageLimit().then((found) => isOpen && setLimit(resolveCapturePageLimit(found)));
    opening.current = openKeptPages("recipe").then((place) => {
      if (!isOpen) return place.release();
      kept.current = place;
      if (place.found.pages.length > 0) show(createScan(place.found.pages));
    });
    const askBeforeLeaving = (event: BeforeUnloadEvent) => {
      const { pages, isSubmitted } = latest.current;
      // After an erase there is nothing left to lose.
      if (pages.length > 0 && !isSubmitted && readDataEpoch() === epoch.current) event.preventDefault();
    };
    window.addEventListener("beforeunload", askBeforeLeaving);
    return () => {
      isOpen = false;
      window.removeEventListener("beforeunload", askBeforeLeaving);
      kept.current?.release();
    };
  }, [show]);

  /** One piece of work at a time, whatever was pressed in between. Its failure is shown and passed on. */
  const run = async (failure: string, work: () => Promise<void>) => {
    if (isAtWork.current) return;
    isAtWork.current = true;
    setBusy(true);
    setError("");
    try {
      await opening.current;
      await work();
    } catch (cause) {
      setError(messageOf(cause, failure));
      throw cause;
    } finally {
      isAtWork.current = false;
      setBusy(false);
    }
  };

  const withPages = (pages: readonly PendingRecipePhoto[]): RecipeScan => {
    const { id, wasAttempted } = latest.current;
    return { ...createScan(pages), ...(!wasAttempted && { id }) };
  };

  return {
    ...scan,
    isBusy,
    error,
    limit,
    isFull: scan.pages.length >= limit,
    /** Adds a page, or puts it in the place of another one. */
    addPhoto: (file: File, source: PendingRecipePhoto["source"], place?: number) =>
      run("This photo could not be prepared. Choose another photo.", async () => {
        if (readDataEpoch() !== epoch.current) throw new Error(DATA_CHANGED);
        const picture = await prepareRecipePage(file);
        assertDataEpochCurrent(epoch.current);
        const page = { picture, source, capturedAt: new Date().toISOString() };
        const { pages: before } = latest.current;
        if (place === undefined && before.length >= limit) {
          throw new Error(`A scan can contain up to ${limit} pages. Finish this scan first.`);
        }
        const pages = place === undefined ? [...before, page] : before.with(place, page);
        // A page that is shown outlives the window. On a full device it lives as long as that.
        await kept.current?.keep(pages).catch(() => setError(NOT_KEPT));
        show(withPages(pages));
      }),
    removePage: (place: number) => change(withPages(latest.current.pages.filter((_, at) => at !== place))),
    /** Hands the pages to the queue. Gives the capture's id once they are safe there. */
    async finish(): Promise<string | undefined> {
      let id: string | undefined;
      await run("The recipe could not be saved. Your photos are still here. Try the action again.", async () => {
        assertDataEpochCurrent(epoch.current);
        const current = { ...latest.current, wasAttempted: true };
        latest.current = current;
        const images = current.pages.map(({ picture }) => picture);
        const readBy = readChosenRecipeReader();
        await enqueueAutomaticRecipeCapture({ id: current.id, images, readBy, ...(bookId && { bookId }) });
        change({ ...current, isSubmitted: true });
        id = current.id;
      });
      return id;
    },
    /** Begins a new recipe. The pages of this one are gone, unless the queue has them. */
    startAnother: () => change(createScan()),
  };
}
