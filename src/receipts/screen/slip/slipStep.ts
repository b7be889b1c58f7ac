import type { AutomaticShoppingTrip } from "../../receiptRecords";
import { isSlipRead, type SlipLine } from "../../slips/slipLines";

/** What the dialog of a till slip is about now. */
export type SlipStep =
  /** Its photos wait for a reader, or for somebody who types them. */
  | { readonly kind: "photos" }
  /** Its items and prices are typed or checked. */
  | { readonly kind: "text" }
  /** One item is to be stocked. */
  | { readonly kind: "item"; readonly line: SlipLine }
  /** No item is at hand: none is left, or only what was put off, or somebody else has finished the one in view. */
  | { readonly kind: "end"; readonly finishedElsewhere: SlipLine | undefined; readonly hasNext: boolean };

export interface SlipView {
  /** A form is open for the slip's text. It stays until it is confirmed here. */
  readonly isTyping: boolean;
  /** The line that somebody wants to stock after all. */
  readonly chosenId: string | undefined;
  /** The line in view, until something is done about it here. */
  readonly viewedId: string | undefined;
  /** This device. What another of its windows has stocked was stocked by nobody else. */
  readonly deviceId: string;
}

export function findSlipStep(
  trip: Pick<AutomaticShoppingTrip, "items" | "driveReceiptReview">,
  lines: readonly SlipLine[],
  { isTyping, chosenId, viewedId, deviceId }: SlipView,
): SlipStep {
  if (isTyping) return { kind: "text" };
  if (!isSlipRead(trip)) return { kind: "photos" };
  if (trip.driveReceiptReview && !trip.driveReceiptReview.confirmedAt) return { kind: "text" };
  const chosen = lines.find(({ item, state }) => item.id === chosenId && state !== "stocked");
  if (chosen) return { kind: "item", line: chosen };
  const isElsewhere = ({ state, purchase }: SlipLine) =>
    state === "kept" || (state === "stocked" && purchase?.originDeviceId !== deviceId);
  const finishedElsewhere = lines.find((line) => line.item.id === viewedId && isElsewhere(line));
  const next = lines.find(({ state }) => state === "open");
  if (next && !finishedElsewhere) return { kind: "item", line: next };
  return { kind: "end", finishedElsewhere, hasNext: next !== undefined };
}
