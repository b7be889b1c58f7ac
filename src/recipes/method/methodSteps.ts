import { parseStepMarker } from "../../parsing/stepMarkers";
import { findInstructionGroupForStep } from "./instructionGroups";

/** A step as it is shown: its marker, such as "3.", and its text without it. */
interface NumberedStep {
  readonly number: string;
  readonly marker: string;
  readonly text: string;
  /** The recipe printed the number itself. */
  readonly sourceNumbered: boolean;
}

/**
 * The steps of a method with their numbers. Where the printed ones leave one out, as after a step was deleted, all are
 * counted anew.
 */
export function numberMethodSteps(steps: readonly string[], groups: unknown): NumberedStep[] {
  const sectionOf = (index: number) => findInstructionGroupForStep(groups, steps.length, index)?.startIndex ?? 0;
  const numbered = steps.map((step, index) => getMethodStepNumber(step, index, sectionOf(index)));
  const isWhole = numbered.every(({ number, sourceNumbered }, index) => {
    const before = numbered[index - 1] ?? { number: 0, sourceNumbered: true };
    return (
      !(sourceNumbered && before.sourceNumbered) || Number(number) < 2 || Number(number) === Number(before.number) + 1
    );
  });
  return isWhole ? numbered : numbered.map(({ text }, index) => getMethodStepNumber(text, index, sectionOf(index)));
}

/** Steps without a number of their own are counted from the start of their section. */
export function getMethodStepNumber(step: string, index: number, sectionStart = 0): NumberedStep {
  const printed = parseStepMarker(step);
  if (printed) return { number: printed.number, marker: printed.marker, text: printed.body, sourceNumbered: true };
  const number = String(index - sectionStart + 1);
  return { number, marker: `${number}.`, text: step, sourceNumbered: false };
}
