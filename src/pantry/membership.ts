import { uniqueTrimmedStrings } from "../base/guards";
import type { StorageReadResult } from "../storage/storedValues";
import { viewPantryItem } from "./itemViews";
import { getPantryProfileDisplayName, isMasterPantryProfile } from "./pantryNames";
import type { PantryProfileRecord, PantryState } from "./pantryRecords";
import { editPantryState } from "./pantryState";

interface Refusal {
  readonly ok: false;
  readonly error: string;
}

interface Destination {
  readonly destinationPantryProfileId: string;
  readonly destinationPantryName: string;
}

interface Moved extends Destination {
  readonly ok: true;
  readonly sourcePantryProfileId: string;
  readonly sourceMembershipRetained: boolean;
}

interface IngredientsRemoval {
  readonly ok: boolean;
  readonly pantryProfileId: string;
  readonly pantryName: string;
  readonly removedCount: number;
  readonly alreadyAbsentCount: number;
  readonly error?: string;
}

export function addPantryIngredientsToProfile(ingredientIds: readonly string[], destinationId: string): Addition {
  try {
    return addIngredients(ingredientIds, destinationId);
  } catch {
    return refuse("The selected ingredients could not be saved. Try again.");
  }
}

export function addPantryIngredientToProfile(
  ingredientId: string,
  destinationId: string,
): (Destination & { readonly ok: true; readonly alreadyPresent: boolean }) | Refusal {
  const result = addIngredients([ingredientId], destinationId);
  if (!result.ok) return result;
  const { addedCount, ...destination } = result;
  return { ...destination, alreadyPresent: addedCount === 0 };
}

type Addition = (Destination & { readonly ok: true; readonly addedCount: number }) | Refusal;

function addIngredients(ingredientIds: readonly string[], destinationId: string): Addition {
  const ids = uniqueTrimmedStrings(ingredientIds);
  if (ids.length === 0 || ingredientIds.some((id) => id.trim() === "")) {
    return refuse("The pantry ingredient was not found.");
  }
  return editMembership<Addition>((read) => {
    const destination = findDestination(destinationId, read);
    if ("error" in destination) return { answer: destination };
    const { profiles } = read.value;
    if (ids.some((id) => viewPantryItem(read.value, id) === null))
      return { answer: refuse("The pantry ingredient was not found.") };
    const pantryId = destination.destinationPantryProfileId;
    const held = new Set(profiles.find(({ id }) => id === pantryId)?.ingredientIds);
    const added = ids.filter((id) => !held.has(id));
    return {
      answer: { ok: true, ...destination, addedCount: added.length },
      state: changeMembers(read.value, pantryId, (members) => [...members, ...added]),
    };
  });
}

export function removePantryIngredientsFromProfile(
  ingredientIds: readonly string[],
  pantryProfileId: string,
): IngredientsRemoval {
  const ids = new Set(uniqueTrimmedStrings(ingredientIds));
  const id = pantryProfileId.trim();
  return editMembership<IngredientsRemoval>((read) => {
    const profile = read.value.profiles.find((one) => one.id === id);
    const pantry = { pantryProfileId: id, pantryName: profile ? getPantryProfileDisplayName(profile) : "" };
    const error = findRemovalError(ids.size, id, read.status !== "malformed", profile);
    if (error) return { answer: { ok: false, ...pantry, removedCount: 0, alreadyAbsentCount: 0, error } };
    const removedCount = profile?.ingredientIds.filter((member) => ids.has(member)).length ?? 0;
    return {
      answer: { ok: true, ...pantry, removedCount, alreadyAbsentCount: ids.size - removedCount },
      state: changeMembers(read.value, id, (members) => members.filter((member) => !ids.has(member))),
    };
  });
}

function findRemovalError(
  count: number,
  id: string,
  isReadable: boolean,
  profile: PantryProfileRecord | undefined,
): string | undefined {
  if (count === 0) return "Select at least one pantry ingredient.";
  if (id === "") return "Choose a pantry first.";
  if (!isReadable) return "Pantry locations are not available.";
  if (!profile) return "The pantry was not found.";
  if (isMasterPantryProfile(profile)) {
    return "All ingredients is a protected view. Remove membership from a writable pantry.";
  }
  return undefined;
}

export function removePantryIngredientFromProfile(ingredientId: string, pantryProfileId: string) {
  const {
    removedCount,
    alreadyAbsentCount: _absent,
    ...result
  } = removePantryIngredientsFromProfile([ingredientId], pantryProfileId);
  return result.ok ? { ...result, alreadyAbsent: removedCount === 0 } : result;
}

/** From the catalogue's own pantry an ingredient is only added elsewhere, since it always stays there. */
export function pantryMembershipActionForProfile(profile: { readonly id: string } | undefined): "add" | "move" {
  return profile && isMasterPantryProfile(profile) ? "add" : "move";
}

export function movePantryIngredientToProfile(
  ingredientId: string,
  sourceId: string,
  destinationId: string,
): Moved | Refusal {
  const id = ingredientId.trim();
  const source = sourceId.trim();
  if (id === "") return refuse("The pantry ingredient was not found.");
  return editMembership<Moved | Refusal>((read) => {
    const destination = findDestination(destinationId, read);
    if ("error" in destination) return { answer: destination };
    const target = destination.destinationPantryProfileId;
    const sourceMembershipRetained = pantryMembershipActionForProfile({ id: source }) === "add";
    const answer = { ok: true, sourcePantryProfileId: source, ...destination, sourceMembershipRetained } as const;
    if (source === target) return { answer };
    const added = changeMembers(read.value, target, (members) => (members.includes(id) ? members : [...members, id]));
    const left = (members: readonly string[]) => members.filter((member) => member !== id);
    return { answer, state: sourceMembershipRetained ? added : changeMembers(added, source, left) };
  });
}

/** What a pantry holds is separate from its stock: taken out and put back, an ingredient has the amount it had. */
function editMembership<Answer>(edit: Parameters<typeof editPantryState<Answer>>[0]): Answer {
  return editPantryState(edit, { kind: "manual-adjustment" }).answer;
}

function findDestination(destinationId: string, read: StorageReadResult<PantryState>): Destination | Refusal {
  const id = destinationId.trim();
  if (id === "") return refuse("Choose a destination pantry.");
  if (read.status === "malformed") return refuse("Pantry locations are not available.");
  const profile = read.value.profiles.find((one) => one.id === id);
  if (!profile) return refuse("The destination pantry was not found.");
  if (isMasterPantryProfile(profile)) {
    return refuse("All ingredients is a protected view. Choose a pantry that holds stock.");
  }
  return { destinationPantryProfileId: id, destinationPantryName: getPantryProfileDisplayName(profile) };
}

function refuse(error: string): Refusal {
  return { ok: false, error };
}

/** The state with other members in one pantry; the same state when they are as many as before. */
export function changeMembers(
  state: PantryState,
  pantryId: string,
  change: (members: readonly string[]) => readonly string[],
): PantryState {
  const now = new Date().toISOString();
  const profiles = state.profiles.map((profile) => {
    if (profile.id !== pantryId) return profile;
    const ingredientIds = change(profile.ingredientIds);
    return ingredientIds.length === profile.ingredientIds.length
      ? profile
      : { ...profile, ingredientIds, updatedAt: now };
  });
  return profiles.every((profile, index) => profile === state.profiles[index]) ? state : { ...state, profiles };
}
