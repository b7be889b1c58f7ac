import { roundTo } from "../../base/numbers";
import { isCountUnitOrBlank } from "./displayNumbers";

/** Nobody weighs to the gram: a pound is 450 g. */
const MEASURES_DIFFER_BY = 0.05;
/** A tin is a tin: they hold 390 to 425 g, and nobody opens a second one for the rest. */
const PACKAGES_DIFFER_BY = 0.1;

/** Whether so much does for what is needed. Pieces are counted, so one too few is too few. */
export function isEnough(held: number, needed: number, unit: string, isPackaged = false): boolean {
  const tolerance = isPackaged ? PACKAGES_DIFFER_BY : isCountUnitOrBlank(unit) ? 0 : MEASURES_DIFFER_BY;
  return held >= roundTo(needed * (1 - tolerance), 4);
}
