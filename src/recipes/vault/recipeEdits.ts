import { isRecord, type PlainRecord } from "../../base/guards";
import { keepUnchanged } from "../../base/reuse";
import type { SavedRecipe } from "../recipeRecords";

/**
 * The recipe as it stands by now, with what the user changed in an earlier copy of it. Fields that were left alone keep
 * what other devices wrote meanwhile.
 */
export function applyRecipeEdits(newest: SavedRecipe, edited: SavedRecipe, madeFrom: SavedRecipe): SavedRecipe {
  const merged = applyEdits(newest, edited, madeFrom) as SavedRecipe;
  // A section is known by the place of its first step, so the two stay together.
  const isMethodAsStored =
    merged.instructions === newest.instructions && merged.instructionGroups === newest.instructionGroups;
  const { instructions, instructionGroups } = isMethodAsStored ? newest : edited;
  return { ...merged, instructions, instructionGroups };
}

function applyEdits(newest: unknown, edited: unknown, madeFrom: unknown): unknown {
  if (keepUnchanged(madeFrom, edited) === madeFrom) return newest;
  if (!isRecord(newest) || !isRecord(edited) || !isRecord(madeFrom)) return edited;
  const names = Object.keys({ ...newest, ...edited });
  const members: PlainRecord = {};
  for (const name of names) {
    const member = applyEdits(newest[name], edited[name], madeFrom[name]);
    if (member !== undefined) members[name] = member;
  }
  return members;
}
