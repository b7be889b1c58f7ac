import { expect, test } from "vitest";
import type { DriveReceiptReview } from "../../receiptRecords";
import type { SlipLine } from "../../slips/slipLines";
import { findSlipStep, type SlipView } from "./slipStep";

const OPEN: DriveReceiptReview = { rawText: "", workingText: "", issues: [], currency: "" };
const CONFIRMED = { ...OPEN, confirmedAt: "2026-11-08T12:00:00.000Z" };
const VIEW: SlipView = { isTyping: false, chosenId: undefined, viewedId: undefined, deviceId: "here" };

const toLines = (states: readonly SlipLine["state"][]) =>
  states.map(
    (state, at) => ({ state, item: { id: String(at + 1) }, purchase: { originDeviceId: "elsewhere" } }) as SlipLine,
  );

test.each<[string, DriveReceiptReview | undefined, readonly SlipLine["state"][], Partial<SlipView>, string]>([
  ["nobody has read it", undefined, [], {}, "photos"],
  ["its form was opened, and left again without a word", OPEN, [], {}, "photos"],
  ["somebody has begun to type", undefined, [], { isTyping: true }, "text"],
  ["a reader's text waits for its check", OPEN, ["open"], {}, "text"],
  ["somebody else has confirmed what is still typed here", CONFIRMED, ["stocked"], { isTyping: true }, "text"],
  ["the first open item comes first", CONFIRMED, ["stocked", "later", "open"], {}, "item 3"],
  ["an undone one that was chosen comes before it", CONFIRMED, ["undone", "open"], { chosenId: "1" }, "item 1"],
  ["a chosen one that is stocked by now doesn't", CONFIRMED, ["stocked", "open"], { chosenId: "1" }, "item 2"],
  [
    "what is in view was stocked elsewhere",
    CONFIRMED,
    ["stocked", "open"],
    { viewedId: "1" },
    "end, 1 elsewhere, next",
  ],
  [
    "another window of this device has stocked what is in view",
    CONFIRMED,
    ["stocked", "open"],
    { viewedId: "1", deviceId: "elsewhere" },
    "item 2",
  ],
  ["it was the last", CONFIRMED, ["kept", "stocked"], { viewedId: "1" }, "end, 1 elsewhere"],
  ["another one is chosen then", CONFIRMED, ["stocked", "undone"], { viewedId: "1", chosenId: "2" }, "item 2"],
  ["the rest was put off", CONFIRMED, ["stocked", "later"], {}, "end"],
])("%s", (_case, driveReceiptReview, states, view, expected) => {
  const lines = toLines(states);
  const trip = { items: lines.map(({ item }) => item), ...(driveReceiptReview && { driveReceiptReview }) };
  const step = findSlipStep(trip, lines, { ...VIEW, ...view });
  const { kind } = step;
  const line = kind === "item" ? ` ${step.line.item.id}` : "";
  const elsewhere = kind === "end" && step.finishedElsewhere ? `, ${step.finishedElsewhere.item.id} elsewhere` : "";
  expect(`${kind}${line}${elsewhere}${kind === "end" && step.hasNext ? ", next" : ""}`).toBe(expected);
});
