import { parseStepMarker } from "../../parsing/stepMarkers";

/** A step as it is shown: its marker, such as "3.", and its text without it. */
interface NumberedStep {
  readonly number: string;
  readonly marker: string;
  readonly text: string;
  /** The recipe printed the number itself. */
  readonly sourceNumbered: boolean;
}

/** Steps without a number of their own are counted from the start of their section. */
export function getMethodStepNumber(step: string, index: number, sectionStart = 0): NumberedStep {
  const printed = parseStepMarker(step);
  if (printed) return { number: printed.number, marker: printed.marker, text: printed.body, sourceNumbered: true };
  const number = String(index - sectionStart + 1);
  return { number, marker: `${number}.`, text: step, sourceNumbered: false };
}
