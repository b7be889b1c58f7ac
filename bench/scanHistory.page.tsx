/*
 * Opens a history of 1,000 finished rows and then leaves it alone, so that whatever work still
 * shows up in the marked span comes from the open history itself. Both stores are filled before
 * the first drawing.
 */
import { createRoot } from "react-dom/client";
import { ScanHistoryManager } from "../src/capture/screen/ScanHistoryManager";
import { replaceAutomaticRecipeQueue } from "../src/import/queue/queueStore";
import type { AutomaticRecipeJob } from "../src/import/queue/recipeJob";
import { changeNativeScans } from "../src/products/scans/nativeScans";
import { scanOf } from "../src/products/scans/testing";
import { nextFrame, nextPaint } from "./spans";

/** What an open history of 1,000 scans costs while nothing happens. */
export async function stayOpen(): Promise<void> {
  // Each place serves twice, for a recipe and for a product: 500 of each make the 1,000 rows
  // awaited below.
  const places = Array.from({ length: 500 }, (_, at) => at);
  await replaceAutomaticRecipeQueue(places.map((at) => createCapture(`recipe-${at}`)));
  changeNativeScans(() => places.map((at) => scanOf(`product-${at}`)));
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  root.render(<ScanHistoryManager onOpen={() => {}} />);
  // The marks may only be set once every row is there; with fewer rows than stored entries this
  // would go on waiting.
  while (document.querySelectorAll(".pv-scans li").length < 1000) await nextFrame();
  await nextPaint();
  // What the browser still has to do after drawing so many rows is no part of it.
  await new Promise((resolve) => setTimeout(resolve, 3000));
  // The two marks enclose the quiet time alone; filling, drawing and unmounting stay outside.
  performance.mark("four quiet seconds starts");
  await new Promise((resolve) => setTimeout(resolve, 4000));
  performance.mark("four quiet seconds ends");
  root.unmount();
}

function createCapture(id: string): AutomaticRecipeJob {
  const time = "2027-01-01T08:00:00.000Z";
  return {
    id,
    bookId: "imported-recipes",
    text: "Soup",
    imageCount: 0,
    status: "completed",
    message: "",
    attempts: 1,
    retryAfter: 0,
    createdAt: time,
    updatedAt: time,
  };
}
