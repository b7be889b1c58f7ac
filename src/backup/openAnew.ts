import type { Page, ServiceRun } from "../shell/pagePart";
import { readDataEpoch } from "../storage/dataEpoch";
import { forgetWindowValues } from "../storage/windowStore";

let firstEpoch: string | undefined;
let isErasing = false;

/** A window that another one has erased the data under still shows the old kitchen: it begins again. */
export default function openAnewAfterErase(_page: Page, { epoch }: ServiceRun): undefined {
  firstEpoch ??= epoch;
  if (epoch !== firstEpoch && !isErasing) openAnew();
}

/** The window that erases has something to say first: what remains elsewhere, or why it could not. */
export async function stayOpenWhile<Result>(erase: () => Promise<Result>): Promise<Result> {
  isErasing = true;
  try {
    return await erase();
  } finally {
    isErasing = false;
    // A later erase, in another window, opens this one anew, too.
    firstEpoch = readDataEpoch();
  }
}

/** Forgets what this window remembers, and opens the page again. Nothing typed in it belongs anywhere any more. */
export function openAnew(): void {
  forgetWindowValues();
  addEventListener("beforeunload", (event) => event.stopImmediatePropagation(), { capture: true });
  location.reload();
}
