import { createPrefixedId } from "../base/ids";
import { collapseSpaces } from "../base/text";
import { uniquePaths } from "./canonicalState";
import { buildPantryProfileViews } from "./itemViews";
import {
  getPantryProfileDisplayName,
  getProtectedPantryNameConflict,
  isMyPantryProfile,
  isPermanentPantryProfile,
  normalizePantryName,
} from "./pantryNames";
import { readPantryProfiles } from "./pantryReaders";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { updatePantryProfiles } from "./pantryState";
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
  const profiles = readPantryProfiles().value;
  if (!profiles.some(({ id }) => id === sourceId)) return { profiles };
  return addPantry((current) => {
    const source = current.find(({ id }) => id === sourceId);
    const held = source?.items.filter(isPantryItemAvailable) ?? [];
    return createPantryProfile(name.trim() || `${source?.name} copy`, held);
  });
}

export function renameCustomPantryProfile(
  pantryId: string,
  name: string,
): { readonly status: "missing" | "protected" | "empty" | "duplicate" | "updated"; readonly profiles: Profiles } {
  const profiles = readPantryProfiles().value;
  const refusal = findRenameRefusal(profiles, pantryId, name);
  if (refusal) return { status: refusal, profiles };
  const updatedAt = new Date().toISOString();
  const renamed = savePantries((current) =>
    current.map((profile) =>
      profile.id === pantryId ? { ...profile, name: collapseSpaces(name), updatedAt } : profile,
    ),
  );
  return { status: "updated", profiles: renamed };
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
  const profiles = readPantryProfiles().value;
  const profile = profiles.find(({ id }) => id === pantryId);
  if (!profile || isPermanentPantryProfile(profile)) return { deleted: false, profiles };
  return { deleted: true, profiles: savePantries((current) => current.filter(({ id }) => id !== pantryId)) };
}

/** Stores the household's own pantry where nothing is stored yet. */
export function ensureMyPantryProfile(): SavedPantry & { readonly created: boolean } {
  const created = readPantryProfiles().status !== "available";
  const profiles = created ? savePantries((current) => [...current]) : readPantryProfiles().value;
  return { created, profile: profiles.find(isMyPantryProfile)!, profiles };
}

function addPantry(create: (profiles: Profiles) => PantryProfile): SavedPantry {
  let created: PantryProfile | undefined;
  const profiles = savePantries((current) => {
    created = create(current);
    const conflict = getProtectedPantryNameConflict(created.name, current);
    if (conflict) throw new Error(conflict);
    return [...current, created];
  });
  return { profile: profiles.find(({ id }) => id === created?.id)!, profiles };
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

function savePantries(change: (profiles: Profiles) => Profiles): Profiles {
  return buildPantryProfileViews(updatePantryProfiles(change));
}
