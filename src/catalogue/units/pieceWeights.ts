import { isPositiveNumber } from "../../base/guards";
import type { ConnectedMilDefaultWeight } from "../catalogueData";

export type PieceSize = "small" | "medium" | "large" | "default";

const SIZE_FIELDS = {
  small: "smallWeight",
  medium: "mediumWeight",
  large: "largeWeight",
  default: "defaultWeight",
} as const;

export function isPieceSize(text: string): text is PieceSize {
  return Object.hasOwn(SIZE_FIELDS, text);
}

/** What one piece of a size weighs, in the row's unit. A size that the row doesn't know weighs as usual. */
export function getPieceWeight(row: ConnectedMilDefaultWeight, size: PieceSize): number | undefined {
  return readWeight(row[SIZE_FIELDS[size]] ?? row.defaultWeight);
}

/** As `getPieceWeight`, but nothing for a size that the row doesn't know. */
export function getExactPieceWeight(row: ConnectedMilDefaultWeight, size: PieceSize): number | undefined {
  return readWeight(row[SIZE_FIELDS[size]]);
}

function readWeight(weight: number | undefined): number | undefined {
  return isPositiveNumber(weight) ? weight : undefined;
}
