import { collapseSpaces } from "../base/text";
import {
  MASTER_PANTRY_DISPLAY_NAME,
  MASTER_PANTRY_ID,
  MY_PANTRY_DISPLAY_NAME,
  MY_PANTRY_ID,
  MY_PANTRY_NAME,
} from "../storage/keys";

type NamedPantry = { readonly id: string; readonly name: string };

/** Places that a household has once, if at all: its pantry of that name can't be renamed or deleted. */
const SINGLE_PLACES = new Set(["fridge", "freezer", "bar"]);

export function isMasterPantryProfile({ id }: Pick<NamedPantry, "id">): boolean {
  return id === MASTER_PANTRY_ID;
}

export function isMyPantryProfile({ id }: Pick<NamedPantry, "id">): boolean {
  return id === MY_PANTRY_ID;
}

export function isPermanentPantryProfile(profile: NamedPantry): boolean {
  return (
    isMasterPantryProfile(profile) || isMyPantryProfile(profile) || SINGLE_PLACES.has(normalizePantryName(profile.name))
  );
}

export function getPantryProfileDisplayName(profile: NamedPantry): string {
  if (isMasterPantryProfile(profile)) return MASTER_PANTRY_DISPLAY_NAME;
  return isMyPantryProfile(profile) ? MY_PANTRY_DISPLAY_NAME : profile.name;
}

/** The form in which names are compared. */
export function normalizePantryName(name: string): string {
  return collapseSpaces(name).toLowerCase();
}

/** Why a pantry can't take a name, or undefined where it can. */
export function getProtectedPantryNameConflict(name: string, profiles: readonly NamedPantry[]): string | undefined {
  const wanted = normalizePantryName(name);
  const isProtected =
    [MY_PANTRY_DISPLAY_NAME, MY_PANTRY_NAME].some((own) => normalizePantryName(own) === wanted) ||
    (SINGLE_PLACES.has(wanted) && profiles.some((profile) => normalizePantryName(profile.name) === wanted));
  return isProtected
    ? "A pantry already uses that name. Choose a different name or select the existing pantry."
    : undefined;
}
