import { createPrefixedId } from "../base/ids";
import { collapseSpaces } from "../base/text";
import { uniquePaths } from "./canonicalState";
import {
  getPantryProfileDisplayName,
  getProtectedPantryNameConflict,
  isMyPantryProfile,
  isPermanentPantryProfile,
  normalizePantryName,
} from "./pantryNames";
import { readPantryProfiles } from "./pantryReaders";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { editPantryProfiles } from "./pantryState";
import { isPantryItemAvailable } from "./stockLevel";

type Profiles = readonly PantryProfile[];

interface SavedPantry {
  readonly profile: PantryProfile;
  readonly profiles: Profiles;
}

/** A new pantry that holds nothing. Throws where the name is taken for good. */
export function createEmptyCustomPantryProfile(name: string): SavedPantry {
  return createCustomPantryProfileFromIngredients(name, []);
}

/** A new pantry that holds these ingredients. Their stock stays what it is. */
export function createCustomPantryProfileFromIngredients(name: string, items: readonly PantryItem[]): SavedPantry {
  return addPantry(() => createPantryProfile(name.trim() || "Custom", items));
}

/** A copy under a new name; without a name it says that it is a copy. */
export function duplicatePantryProfileAsCustom(
  sourceId: string,
  name: string,
): SavedPantry | { readonly profile?: undefined; readonly profiles: Profiles } {
  return addPantry((current) => {
    const source = current.find(({ id }) => id === sourceId);
    return (
      source && createPantryProfile(name.trim() || `${source.name} copy`, source.items.filter(isPantryItemAvailable))
    );
  });
}

type RenameStatus = "missing" | "protected" | "empty" | "duplicate" | "updated";

export function renameCustomPantryProfile(
  pantryId: string,
  name: string,
): { readonly status: RenameStatus; readonly profiles: Profiles } {
  const { answer, profiles } = editPantryProfiles<RenameStatus>((current) => {
    const refusal = findRenameRefusal(current, pantryId, name);
    if (refusal) return { answer: refusal };
    const renamed = { name: collapseSpaces(name), updatedAt: new Date().toISOString() };
    return {
      answer: "updated",
      profiles: current.map((profile) => (profile.id === pantryId ? { ...profile, ...renamed } : profile)),
    };
  });
  return { status: answer, profiles };
}

function findRenameRefusal(profiles: Profiles, pantryId: string, name: string) {
  const profile = profiles.find(({ id }) => id === pantryId);
  if (!profile) return "missing";
  if (isPermanentPantryProfile(profile)) return "protected";
  const wanted = normalizePantryName(name);
  if (wanted === "") return "empty";
  const others = profiles.filter((other) => other !== profile);
  const isTaken = others.some((other) =>
    [other.name, getPantryProfileDisplayName(other)].some((taken) => normalizePantryName(taken) === wanted),
  );
  return isTaken || getProtectedPantryNameConflict(name, profiles) ? "duplicate" : undefined;
}

/** Deletes a pantry, and with it the household's own ingredients that no other pantry holds. */
export function deleteCustomPantryProfile(pantryId: string): {
  readonly deleted: boolean;
  readonly profiles: Profiles;
} {
  const { answer: deleted, profiles } = editPantryProfiles((current) => {
    const left = current.filter((profile) => profile.id !== pantryId || isPermanentPantryProfile(profile));
    return left.length < current.length ? { answer: true, profiles: left } : { answer: false };
  });
  return { deleted, profiles };
}

/** Stores the household's own pantry where nothing is stored yet. */
export function ensureMyPantryProfile(): SavedPantry & { readonly created: boolean } {
  const created = readPantryProfiles().status !== "available";
  const { profiles } = editPantryProfiles((current) => ({
    answer: undefined,
    profiles: created ? [...current] : current,
  }));
  return { created, profile: profiles.find(isMyPantryProfile)!, profiles };
}

/** Adds a pantry, where there is one to add. */
function addPantry<Created extends PantryProfile | undefined>(create: (profiles: Profiles) => Created) {
  const { answer, profiles } = editPantryProfiles((current) => {
    const created = create(current);
    if (!created) return { answer: undefined };
    const conflict = getProtectedPantryNameConflict(created.name, current);
    if (conflict) throw new Error(conflict);
    return { answer: created.id, profiles: [...current, created] };
  });
  return { profile: profiles.find(({ id }) => id === answer) as Created, profiles };
}

/** A pantry as it is before its first save. */
export function createPantryProfile(name: string, items: readonly PantryItem[] = []): PantryProfile {
  const now = new Date().toISOString();
  return {
    id: createPrefixedId("pantry-profile"),
    name,
    items: items.map((item) => ({ ...item, quantity: 0, availableInPantry: true, createdAt: now, updatedAt: now })),
    customCategoryPaths: uniquePaths(items.map(({ category, subCategory }) => ({ category, subCategory }))),
    createdAt: now,
    updatedAt: now,
  };
}
