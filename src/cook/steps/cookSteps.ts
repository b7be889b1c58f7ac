import {
  findInstructionGroupForStep,
  findInstructionGroupStartingAt,
  normalizeInstructionGroups,
} from "../../recipes/method/instructionGroups";
import { numberMethodSteps } from "../../recipes/method/methodSteps";
import type { SavedRecipe } from "../../recipes/recipeRecords";

export interface CookStep {
  readonly number: string;
  readonly marker: string;
  /** Without its printed number. */
  readonly text: string;
  /** The section that it belongs to, and whether it opens it. */
  readonly section: string | undefined;
  readonly startsSection: boolean;
}

const NO_METHOD = ["No written method found. Use the source recipe or video as guidance."];

/** The steps to walk through: at least one. */
export function listCookSteps({
  instructions,
  instructionGroups,
}: Pick<SavedRecipe, "instructions" | "instructionGroups">): readonly CookStep[] {
  const steps = instructions.length > 0 ? instructions : NO_METHOD;
  const groups = normalizeInstructionGroups(instructionGroups, steps.length);
  return numberMethodSteps(steps, groups).map(({ number, marker, text }, index) => {
    const section = findInstructionGroupForStep(groups, steps.length, index);
    const startsSection = findInstructionGroupStartingAt(groups, steps.length, index) !== undefined;
    return { number, marker, text, section: section?.name, startsSection };
  });
}
