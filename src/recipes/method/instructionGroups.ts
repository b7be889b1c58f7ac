import { isRecord } from "../../base/guards";
import { readNumber } from "../../base/numbers";
import { collapseSpaces } from "../../base/text";
import type { InstructionGroup } from "../recipeRecords";

/** A method's sections in their one form: named, in order, one at each step. Of two at a step the later one counts. */
export function normalizeInstructionGroups(groups: unknown, stepCount: number): InstructionGroup[] {
  const byStart = new Map<number, InstructionGroup>();
  for (const group of Array.isArray(groups) ? groups.filter(isRecord) : []) {
    const name = collapseSpaces(String(group.name ?? ""));
    const startIndex = readNumber(group.startIndex);
    const isInMethod = Number.isInteger(startIndex) && startIndex >= 0 && startIndex < stepCount;
    if (name !== "" && isInMethod) byStart.set(startIndex, { name, startIndex });
  }
  return [...byStart.values()].sort((a, b) => a.startIndex - b.startIndex);
}

/** Carries the sections along when steps are added or removed. One whose first step is gone goes with it. */
export function remapInstructionGroups(
  groups: unknown,
  oldSteps: readonly string[],
  newSteps: readonly string[],
): InstructionGroup[] {
  const normalized = normalizeInstructionGroups(groups, oldSteps.length);
  if (normalized.length === 0) return [];
  const newIndexes = alignSteps(oldSteps.map(toStepKey), newSteps.map(toStepKey));
  return normalized.flatMap(({ name, startIndex }) => {
    const newIndex = newIndexes.get(startIndex);
    return newIndex === undefined ? [] : [{ name, startIndex: newIndex }];
  });
}

export function findInstructionGroupStartingAt(
  groups: unknown,
  stepCount: number,
  index: number,
): InstructionGroup | undefined {
  return normalizeInstructionGroups(groups, stepCount).find(({ startIndex }) => startIndex === index);
}

/** The section that a step belongs to. */
export function findInstructionGroupForStep(
  groups: unknown,
  stepCount: number,
  index: number,
): InstructionGroup | undefined {
  return normalizeInstructionGroups(groups, stepCount).findLast(({ startIndex }) => startIndex <= index);
}

/** A step that carries the name of the section it opens, so that steps can go without sections losing their place. */
export interface SectionedStep {
  readonly text: string;
  readonly section?: string | undefined;
}

export function joinSections(steps: readonly string[], groups: unknown): SectionedStep[] {
  const names = new Map(
    normalizeInstructionGroups(groups, steps.length).map(({ name, startIndex }) => [startIndex, name]),
  );
  return steps.map((text, index) => ({ text, section: names.get(index) }));
}

export function splitSections(steps: readonly SectionedStep[]) {
  return {
    instructions: steps.map(({ text }) => text),
    instructionGroups: steps.flatMap(({ section }, startIndex) => (section ? [{ name: section, startIndex }] : [])),
  };
}

/** The steps that stay. A section whose first step goes begins at its next one. */
export function keepSteps(steps: readonly SectionedStep[], stays: (step: SectionedStep) => boolean): SectionedStep[] {
  let waiting: string | undefined;
  return steps.flatMap((step) => {
    const section = step.section ?? waiting;
    const isKept = stays(step);
    waiting = isKept ? undefined : section;
    return isKept ? [{ text: step.text, section }] : [];
  });
}

function toStepKey(step: string): string {
  return collapseSpaces(step).toLowerCase();
}

/** Where the old steps stand among the new ones: as many as possible, in the same order. Blank steps stand nowhere. */
function alignSteps(oldKeys: readonly string[], newKeys: readonly string[]): Map<number, number> {
  // common[i][j] counts the steps that both lists share from i and j on.
  const common = Array.from({ length: oldKeys.length + 1 }, () => new Array<number>(newKeys.length + 1).fill(0));
  const isShared = (i: number, j: number) => oldKeys[i] !== "" && oldKeys[i] === newKeys[j];
  for (let i = oldKeys.length - 1; i >= 0; i -= 1) {
    for (let j = newKeys.length - 1; j >= 0; j -= 1) {
      common[i]![j] = isShared(i, j) ? common[i + 1]![j + 1]! + 1 : Math.max(common[i + 1]![j]!, common[i]![j + 1]!);
    }
  }
  const newIndexes = new Map<number, number>();
  for (let i = 0, j = 0; i < oldKeys.length && j < newKeys.length; ) {
    if (isShared(i, j)) newIndexes.set(i++, j++);
    else if (common[i + 1]![j]! >= common[i]![j + 1]!) i += 1;
    else j += 1;
  }
  return newIndexes;
}
