import { groupBy } from "../../base/groups";
import { isFilledText, isMoment, isRecord } from "../../base/guards";
import { resolveConnectedMilIngredientId } from "../../catalogue/catalogueData";
import type { HouseholdSettings } from "../../settings/householdSettings";
import { MASTER_PANTRY_ID, MY_PANTRY_ID, MY_PANTRY_NAME } from "../../storage/keys";
import { uniquePaths } from "../canonicalState";
import { isBuiltInIngredient } from "../catalogueItems";
import type { CategoryPath, PantryProfileRecord, PantryState } from "../pantryRecords";
import { BASIC_PRESET, getLegacyPresets, toPresetName } from "./legacyPresets";

/** Where earlier releases kept scanned products. */
const LEGACY_SCAN_PANTRY_ID = "scan-pantry";
/** So many presets that are as they were made, at one moment, weren't made by hand. */
const FEWEST_PRESETS = 3;

/** All records that name pantries. */
export interface PantryMigrationStores {
  readonly pantryState: PantryState;
  readonly householdSettings: Pick<HouseholdSettings, "defaultLoadedPantryIds">;
  readonly productProfiles: readonly object[];
  readonly inboxRecords: readonly object[];
}

export interface PantryBuiltInMigrationResult<Stores extends PantryMigrationStores = PantryMigrationStores> {
  /** A store that didn't change is the very one that was given. */
  readonly stores: Stores;
  /** What was done, or "current". */
  readonly actions: readonly string[];
}

/**
 * Takes away the pantries that earlier releases made by themselves, also where another device brings one back. What only
 * they held goes to My Pantry, and so does whatever names them. Pantries that aren't here, not yet or no more, stay named.
 */
export function migratePantryBuiltIns<Stores extends PantryMigrationStores>(
  stores: Stores,
  timestamp: string,
): PantryBuiltInMigrationResult<Stores> {
  const { pantryState: state, householdSettings: settings } = stores;
  const retiredBefore = state.retiredBuiltInPantryProfileIds ?? [];
  const made = new Set([...retiredBefore, ...findPresetsMadeAtOnce(state.profiles), LEGACY_SCAN_PANTRY_ID]);
  made.delete(MASTER_PANTRY_ID);
  made.delete(MY_PANTRY_ID);
  const removed = state.profiles.filter(({ id }) => made.has(id));
  const ownIds = new Set(removed.filter(belongsToHousehold).map(({ id }) => id));

  const replace = (id: string) => (!made.has(id) ? id : ownIds.has(id) ? MY_PANTRY_ID : MASTER_PANTRY_ID);
  const replaceAll = (ids: readonly string[]) =>
    ids.some((id) => made.has(id)) ? [...new Set(ids.map(replace))] : ids;
  const loadedPantryIds = replaceAll(state.loadedPantryIds);
  const activePantryId = replace(state.activePantryId);
  // An older record may lack them.
  const defaults = settings.defaultLoadedPantryIds ?? [];
  const defaultLoadedPantryIds = replaceAll(defaults);
  const isSelectionSame = loadedPantryIds === state.loadedPantryIds && activePantryId === state.activePantryId;

  const after = {
    pantryState:
      removed.length === 0 && isSelectionSame
        ? state
        : {
            ...state,
            profiles: removed.length === 0 ? state.profiles : withoutPantries(state, removed, timestamp),
            activePantryId,
            loadedPantryIds,
            retiredBuiltInPantryProfileIds: [...new Set([...retiredBefore, ...removed.map(({ id }) => id)])],
            updatedAt: timestamp,
          },
    householdSettings: defaultLoadedPantryIds === defaults ? settings : { ...settings, defaultLoadedPantryIds },
    productProfiles: repoint(stores.productProfiles, "defaultPantryProfileId", made, timestamp),
    inboxRecords: repoint(stores.inboxRecords, "destinationPantryProfileId", made, timestamp),
  };
  const actions = [
    removed.length > 0 && `retired-built-in-pantries-removed:${removed.length}`,
    !isSelectionSame && "pantry-selection-repaired",
    after.householdSettings !== settings && "default-pantries-repaired",
    after.productProfiles !== stores.productProfiles && "product-pantry-references-repaired",
    after.inboxRecords !== stores.inboxRecords && "inbox-pantry-references-repaired",
  ].filter((action) => action !== false);
  return { stores: { ...stores, ...after }, actions: actions.length > 0 ? actions : ["current"] };
}

/** Presets that were made together. Those that the household has changed since are among them. */
function findPresetsMadeAtOnce(profiles: readonly PantryProfileRecord[]): string[] {
  const presets = getLegacyPresets();
  const candidates = profiles.filter(
    ({ id, name, createdAt, createdAtWasInferred }) =>
      id !== MASTER_PANTRY_ID &&
      id !== MY_PANTRY_ID &&
      id !== LEGACY_SCAN_PANTRY_ID &&
      presets.has(toPresetName(name)) &&
      !createdAtWasInferred &&
      isMoment(createdAt),
  );
  return [...groupBy(candidates, ({ createdAt }) => createdAt).values()].flatMap((together) => {
    const single = [...groupBy(together, ({ name }) => toPresetName(name)).values()].filter(
      ({ length }) => length === 1,
    );
    const untouched = single.filter(([profile]) => isAsMade(profile!, presets.get(toPresetName(profile!.name))!));
    return untouched.length >= FEWEST_PRESETS ? single.map(([profile]) => profile!.id) : [];
  });
}

function isAsMade({ ingredientIds }: PantryProfileRecord, preset: ReadonlySet<string>): boolean {
  const held = new Set(ingredientIds.map(resolveConnectedMilIngredientId));
  return held.size === preset.size && [...held].every((id) => preset.has(id));
}

/** Of these the household keeps everything: they held what it had at home. */
function belongsToHousehold({ id, name }: PantryProfileRecord): boolean {
  return id === LEGACY_SCAN_PANTRY_ID || toPresetName(name) === BASIC_PRESET;
}

function withoutPantries(
  { profiles, stock }: PantryState,
  removed: readonly PantryProfileRecord[],
  timestamp: string,
): readonly PantryProfileRecord[] {
  const own = profiles.find(({ id }) => id === MY_PANTRY_ID);
  const items = new Map(stock.map((item) => [item.id, item]));
  const rescued = removed.flatMap((profile) => {
    const preset = getLegacyPresets().get(toPresetName(profile.name));
    return profile.ingredientIds.filter((id) => {
      const currentId = resolveConnectedMilIngredientId(id);
      return belongsToHousehold(profile) || !isBuiltInIngredient(currentId) || (preset && !preset.has(currentId));
    });
  });
  const paths = new Set(
    rescued.flatMap((id) => {
      const { customCategory, customSubCategory } = items.get(id) ?? {};
      return customCategory && customSubCategory ? [pathKey(customCategory, customSubCategory)] : [];
    }),
  );
  const usedPaths = removed
    .flatMap(({ customCategoryPaths = [] }) => customCategoryPaths)
    .filter(({ category, subCategory }: CategoryPath) => paths.has(pathKey(category, subCategory)));
  const gone = new Set(removed);
  const mine: PantryProfileRecord = {
    ...own,
    id: MY_PANTRY_ID,
    name: MY_PANTRY_NAME,
    ingredientIds: [...new Set([...(own?.ingredientIds ?? []), ...rescued])],
    customCategoryPaths: uniquePaths([...(own?.customCategoryPaths ?? []), ...usedPaths]),
    createdAt: own?.createdAt ?? removed.find(belongsToHousehold)?.createdAt ?? timestamp,
    updatedAt: timestamp,
  };
  const kept = profiles.filter((profile) => !gone.has(profile));
  return own ? kept.map((profile) => (profile === own ? mine : profile)) : [...kept, mine];
}

function pathKey(category: string, subCategory: string): string {
  return `${category}\u001F${subCategory}`;
}

/** The same list where no record names a pantry that is gone. */
function repoint(
  records: readonly object[],
  member: string,
  gone: ReadonlySet<string>,
  updatedAt: string,
): readonly object[] {
  const isLost = (record: object) =>
    isRecord(record) && isFilledText(record[member]) && gone.has(record[member] as string);
  if (!records.some(isLost)) return records;
  return records.map((record) => (isLost(record) ? { ...record, [member]: MY_PANTRY_ID, updatedAt } : record));
}
