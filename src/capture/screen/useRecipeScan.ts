import { useEffect, useRef, useState } from "react";
import { createPrefixedId } from "../../base/ids";
import { findRecipePageLimit, readChosenRecipeReader } from "../../import/queue/captureReader";
import { enqueueAutomaticRecipeCapture } from "../../import/queue/enqueueCapture";
import { assertDataEpochCurrent } from "../../storage/dataEpoch";
import { prepareRecipePage } from "../../storage/media/imagePreparation";
import type { PendingRecipePhoto } from "../../storage/media/records/mediaForms";
import { resolveCapturePageLimit } from "../scan/pageLimit";
import { NOT_KEPT, useScanWork } from "./useScanWork";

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

/** The pages of one recipe, from the first photo until the queue has them. */
export function useRecipeScan(bookId: string | undefined) {
  const [scan, setScan] = useState(createScan);
  const [limit, setLimit] = useState(() => resolveCapturePageLimit());
  /** The same as the state, for work that waits. */
  const latest = useRef(scan);
  const work = useScanWork("recipe", {
    hasUnsent: () => latest.current.pages.length > 0 && !latest.current.isSubmitted,
    onFound: ({ pages }) => show(createScan(pages)),
  });
  const { run, keep, epoch } = work;

  const show = (next: RecipeScan) => {
    latest.current = next;
    setScan(next);
  };

  /** For changes after which fewer pages are to be kept. */
  const change = (next: RecipeScan) => {
    show(next);
    keep(next.isSubmitted ? [] : next.pages).catch(() => undefined);
  };

  useEffect(() => {
    let isOpen = true;
    findRecipePageLimit().then((found) => isOpen && setLimit(resolveCapturePageLimit(found)));
    return () => {
      isOpen = false;
    };
  }, []);

  const withPages = (pages: readonly PendingRecipePhoto[]): RecipeScan => {
    const { id, wasAttempted } = latest.current;
    return { ...createScan(pages), ...(!wasAttempted && { id }) };
  };

  return {
    ...scan,
    isBusy: work.isBusy,
    error: work.error,
    limit,
    isFull: scan.pages.length >= limit,
    /** Adds a page, or puts it in the place of another one. */
    addPhoto: (file: File, source: PendingRecipePhoto["source"], place?: number) =>
      run("This photo could not be prepared. Choose another photo.", async () => {
        const picture = await prepareRecipePage(file);
        assertDataEpochCurrent(epoch.current);
        const page = { picture, source, capturedAt: new Date().toISOString() };
        const { pages: before } = latest.current;
        if (place === undefined && before.length >= limit) {
          throw new Error(`A scan can contain up to ${limit} pages. Finish this scan first.`);
        }
        const pages = place === undefined ? [...before, page] : before.with(place, page);
        // A page that is shown outlives the window. On a full device it lives as long as that.
        await keep(pages).catch(() => work.say(NOT_KEPT));
        show(withPages(pages));
      }),
    removePage: (place: number) => change(withPages(latest.current.pages.filter((_, at) => at !== place))),
    /** Hands the pages to the queue. Gives the capture's id once they are safe there. */
    async finish(): Promise<string | undefined> {
      let id: string | undefined;
      await run("The recipe could not be saved. Your photos are still here. Try the action again.", async () => {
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

export type RecipeScanWork = ReturnType<typeof useRecipeScan>;
