import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { fingerprintEvidence, keepSlipAnswer } from "../src/receipts/earlier/review/compare/answerStore";
import { writeSlipText } from "../src/receipts/earlier/review/compare/comparedFields";
import { ReviewSlipDialog } from "../src/receipts/earlier/review/screen/ReviewSlipDialog";
import { readLine, readSlip, reviewedSlip, slipAnswer, slipRow, tripOf } from "../src/receipts/earlier/review/testing";
import { MobileAppShell } from "../src/shell/ui";
import styles from "../src/shell/ui/styles/kit.css?inline";
import { readDataEpoch } from "../src/storage/dataEpoch";
import { nextPaint } from "./spans";
import { type } from "./typing";

const ROWS = 160;
const ANSWERS = 12;
const nameOf = (at: number) => `Product ${at} 500 g`;

/** How long the slowest of ten keys holds up the page, in the quietest of many rounds. */
export async function timeSlowestKey(): Promise<number> {
  document.head.append(Object.assign(document.createElement("style"), { textContent: styles }));
  const items = Array.from({ length: ROWS / 2 }, (_, at) => ({
    itemName: nameOf(at),
    inventoryClass: "food",
    buyQuantity: 500,
    unit: "g",
  }));
  const slip = reviewedSlip(
    Array.from({ length: ROWS }, (_, at) =>
      slipRow(nameOf(at), at < items.length ? { matchTarget: `item:${at}`, purchaseClass: "food" } : {}),
    ),
  );
  await keepAnswers(writeSlipText(slip));
  const task = { trip: tripOf(...items) };
  const opened = { slip, original: slip, keptItems: [] };
  const nothing = async () => {};
  flushSync(() =>
    createRoot(document.body.appendChild(document.createElement("div"))).render(
      <MobileAppShell>
        <ReviewSlipDialog task={task} opened={opened} isKept onBack={nothing} onClose={nothing} onConfirm={nothing} />
      </MobileAppShell>,
    ),
  );
  [...document.querySelectorAll("summary")]
    .find(({ textContent }) => textContent?.includes("Optional AI cross-check"))!
    .click();
  while (document.querySelectorAll(".pv-compare").length === 0) await nextPaint();
  const field = document.querySelector<HTMLInputElement>(".pv-review-row .pv-input")!;
  let quietest = Number.POSITIVE_INFINITY;
  for (let round = 0; round < 30; round += 1) {
    let slowest = 0;
    for (let key = 0; key < 10; key += 1) {
      await nextPaint();
      const start = performance.now();
      type(field, `${round} ${key}`);
      document.body.getBoundingClientRect();
      slowest = Math.max(slowest, performance.now() - start);
    }
    quietest = Math.min(quietest, slowest);
  }
  return quietest;
}

async function keepAnswers(text: string): Promise<void> {
  const evidenceFingerprint = await fingerprintEvidence([], text);
  const recognition = readSlip(Array.from({ length: ROWS }, (_, at) => readLine(nameOf(at), 10)));
  for (let at = 0; at < ANSWERS; at += 1) {
    const model = { id: `${at}`, providerName: `Model ${at}`, recordedAt: new Date(at).toISOString() };
    const answer = slipAnswer({ ...model, evidenceFingerprint, status: "success", recognition });
    await keepSlipAnswer(answer, readDataEpoch());
  }
}
