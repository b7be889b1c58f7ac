import type { ChipTone } from "../../shell/ui";
import type { PantryAvailability } from "../itemDisplay";

export interface ReadinessChip {
  readonly id: PantryAvailability;
  readonly label: string;
  readonly tone: ChipTone;
}

/** The stock levels by which the list can be narrowed. */
export const READINESS_CHIPS: readonly ReadinessChip[] = [
  { id: "enough", label: "Enough", tone: "success" },
  { id: "low", label: "Low Stock", tone: "warning" },
  { id: "empty", label: "Empty", tone: "danger" },
];
