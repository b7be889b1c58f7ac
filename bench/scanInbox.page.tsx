/*
 * Measures the inbox and the product review in a real page: how opening grows with the number of
 * entries, what an idle inbox still parses, and how much slower keys get beneath a full
 * comparison. The inbox is fed through localStorage, the review through a saved picture and a
 * replaced fetch. Both are drawn synchronously by `draw`, so that a clock stopped right after it
 * has seen the whole drawing.
 */
import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { PRODUCT_RECOGNITION_FIELDS } from "../src/ai/reading/products/productAnswer";
import { scanOf } from "../src/products/scans/testing";
import InboxDialog from "../src/products/screen/InboxDialog";
import { ProductReviewDialog } from "../src/products/screen/ProductReviewDialog";
import { savedPackage } from "../src/products/testing";
import { settingsPart } from "../src/settings/pagePart";
import { createPage } from "../src/shell/createPage";
import { MobileAppShell } from "../src/shell/ui";
import styles from "../src/shell/ui/styles/kit.css?inline";
import { STORAGE_KEYS } from "../src/storage/keys";
import { saveRecipeDisplayMedia } from "../src/storage/media/records/displayMedia";
import { nextPaint } from "./spans";
import { timeKeys, type } from "./typing";

const TIMES = { createdAt: "2027-01-01T08:00:00.000Z", updatedAt: "2027-01-01T08:00:00.000Z" };
const FLOUR = { ingredientId: "ING-000017", ingredientName: "Flour" };
const SIZE = { packageCount: 1, packageQuantity: 1, packageUnit: "kg" };

/** Half of them scans, half products to be stocked. */
function fill(count: number, run: number): void {
  // A count of 500 gives 250 scans and 250 products. The run is part of each id, so the stored
  // texts differ from run to run and nothing remembered from an earlier text fits.
  const ids = Array.from({ length: count / 2 }, (_, at) => `${run}-${at}`);
  const record = { schemaVersion: 1, source: "pantry", status: "ready-to-stock", barcode: "", productName: "Flour" };
  localStorage.setItem(STORAGE_KEYS.nativeScans, JSON.stringify(ids.map((id) => scanOf(id))));
  localStorage.setItem(
    STORAGE_KEYS.scannedItemsInbox,
    JSON.stringify(ids.map((id) => ({ ...record, ...FLOUR, ...SIZE, ...TIMES, id }))),
  );
}

function draw(children: ReactNode): Root {
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  flushSync(() => root.render(<MobileAppShell>{children}</MobileAppShell>));
  // Asking for a size makes the browser lay out the page now, which brings the layout into the
  // measured time.
  document.body.getBoundingClientRect();
  return root;
}

const drawInbox = () => draw(<InboxDialog page={createPage([settingsPart]).page} onClose={() => {}} />);

/** How much longer an inbox of 500 takes to open than one of 20, each read anew. */
export async function compareOpening(): Promise<number> {
  document.head.append(Object.assign(document.createElement("style"), { textContent: styles }));
  // Starting from infinity, the first time measured replaces it in any case.
  const times = new Map([20, 500].map((count) => [count, Number.POSITIVE_INFINITY]));
  for (let run = 0; run < 25; run += 1) {
    // Setting a key that the map already holds keeps its place, so changing the best times inside
    // the loop is harmless. Both sizes take turns, which spreads a slow spell over the two.
    for (const [count, best] of times) {
      fill(count, run);
      // Lets the browser finish with the filling and with the last inbox before the clock starts.
      await nextPaint();
      const start = performance.now();
      const root = drawInbox();
      times.set(count, Math.min(best, performance.now() - start));
      root.unmount();
    }
  }
  return times.get(500)! / times.get(20)!;
}

/** How often an open inbox parses something while nothing changes. */
export async function countParsing(): Promise<number> {
  fill(500, 0);
  drawInbox();
  // Kept from before the replacement, which has to call the real one and would otherwise call
  // itself without end.
  const { parse } = JSON;
  // The parsing that belongs to opening gets two seconds to finish; counting starts only after
  // that.
  await new Promise((resolve) => setTimeout(resolve, 2000));
  let count = 0;
  JSON.parse = (...given) => {
    count += 1;
    return parse(...given);
  };
  await new Promise((resolve) => setTimeout(resolve, 4000));
  return count;
}

/**
 * Names that contain Quantity or Count, or end in Price, get the number 1; all others get their
 * own name as text. So packageQuantity would become 1 and brand would become "brand".
 */
const ANSWER = JSON.stringify(
  Object.fromEntries(PRODUCT_RECOGNITION_FIELDS.map((name) => [name, /Quantity|Count|Price$/.test(name) ? 1 : name])),
);

/** How much longer a key in the review takes once both comparisons have answered below it. */
export async function compareKeys(): Promise<number> {
  document.head.append(Object.assign(document.createElement("style"), { textContent: styles }));
  const barcode = "6001120000011";
  const product = { productName: "Flour", brand: "Mill", packageQuantity: 1, packageUnit: "kg", category: "Flour" };
  const sources = ["Open Food Facts", "UPCitemdb"].map((providerLabel) => ({
    providerLabel,
    status: "found",
    product,
  }));
  // Answers every request at once with both sources, so the comparison neither needs the network
  // nor waits for it. It has to stand before the first button is pressed.
  window.fetch = async () => Response.json({ ok: true, comparison: { gtin: barcode, sources } });
  // AI is only asked about packages with a picture.
  const { mediaId: displayImageMediaId } = await saveRecipeDisplayMedia(
    "flour",
    document.createElement("canvas").toDataURL(),
  );
  const profile = savedPackage({ id: "flour", barcode, displayImageMediaId });
  draw(<ProductReviewDialog profile={profile} onClose={() => {}} onSaved={() => {}} />);
  while (!document.querySelector("details details")) await nextPaint();
  // Taken before the comparisons are opened and filled, on the same form that is timed again at
  // the end.
  const without = await timeSettledKeys();
  for (const part of document.querySelectorAll("details")) part.open = true;
  await press("Cross-check barcode databases", ".pv-compare");
  await press("Use an AI website manually", QUESTION);
  // Six answers are pasted one by one, each adding to what is compared below the form.
  for (let answer = 1; answer <= 6; answer += 1) {
    type(document.querySelector<HTMLTextAreaElement>(QUESTION)!, ANSWER);
    await press("Add pasted answer");
  }
  await press("Close");
  const compared = document.querySelectorAll(".pv-compare").length;
  // Without enough compared values the second timing would equal the first, and the bound would be
  // kept for no reason.
  if (compared < 10) throw new Error(`Only ${compared} values are compared.`);
  return (await timeSettledKeys()) / without;
}

/** The engine takes some hundred keys to compile the form anew after something was added to it. */
async function timeSettledKeys(): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < 6; round += 1) times.push(await timeKeys(".pv-form input"));
  // The fastest of six rounds counts, so the early ones, still slowed by compiling, drop out.
  return Math.min(...times);
}

/** Waits until what it leads to is there. */
async function press(name: string, result = "body"): Promise<void> {
  const button = [...document.querySelectorAll("button")].find(({ textContent }) => textContent?.trim() === name);
  if (!button) throw new Error(`${name} isn’t there.`);
  flushSync(() => button.click());
  // Waits for one paint in any case, as the default `body` is there from the start and would
  // otherwise end the wait at once.
  do await nextPaint();
  while (!document.querySelector(result));
}

/**
 * Serves twice: as the sign that the manual way is open, and as the field into which the answers
 * are typed.
 */
const QUESTION = ".pv-manual-answer textarea";
