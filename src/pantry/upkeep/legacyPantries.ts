import {
  isFilledText,
  isFiniteNumber,
  isListOf,
  isOptional,
  isRecord,
  isText,
  membersOf,
  type PlainRecord,
} from "../../base/guards";
import { resolveConnectedMilIngredientId } from "../../catalogue/catalogueData";
import { LEGACY_STORAGE_KEYS, MASTER_PANTRY_ID, STORAGE_KEYS } from "../../storage/keys";
import { withOddRows } from "../../storage/oddRows";
import { writePlanned } from "../../storage/plannedWrite";
import { readStoredValue, removeStoredValue, writeStoredValue } from "../../storage/storedValues";
import { createEmptyPantryState, uniquePaths } from "../canonicalState";
import { getCatalogueItems } from "../catalogueItems";
import { isPantryDocument, isPantryProfileRecord } from "../pantryGuard";
import type { PantryItem, PantryProfile, PantryProfileRecord, PantryState, PantryStockItem } from "../pantryRecords";
import { PANTRY_KEYS, planPantryStateCommit, readStoredPantries } from "../pantryState";
import { toPantryStockItem } from "../stockItems";
import { convertOldAmount } from "./oldUnits";

/** Brings the pantries of older layouts into today's, with what was in them. Without any, stores the present ones in order. */
export function migrateLegacyPantryStorage(): readonly string[] {
  const legacy = readLegacyPantries();
  const { isMerged } = writePlanned(PANTRY_KEYS, () => {
    const stored = readStoredPantries();
    const { status, value } = stored.current;
    const isMerged = status === "available";
    const state = legacy ? mergePantries(legacy, isMerged ? value : undefined) : value;
    return { ...planPantryStateCommit(state, legacy && MIGRATION, stored), isMerged };
  });
  if (!legacy) return ["canonical-pantry-normalized"];
  keepOddRows(legacy);
  for (const key of LEGACY_KEYS) removeStoredValue(key);
  return [isMerged ? "legacy-pantry-merged" : "legacy-pantry-migrated", "legacy-pantry-keys-removed"];
}

/** What can't be read moves into today's lists as it stands, unless a good copy of the same food came over. */
function keepOddRows({ oddItems, oddProfiles }: LegacyPantries): void {
  const { value } = readStoredValue<PantryState | null>(STORAGE_KEYS.pantryState, null, { validate: isPantryDocument });
  if (!value || oddItems.length + oddProfiles.length === 0) return;
  const held = new Set(value.stock.map(({ id }) => id));
  const stock = withOddRows(
    value.stock,
    oddItems.filter((row) => !held.has(String(membersOf(row).id))),
  );
  writeStoredValue(STORAGE_KEYS.pantryState, { ...value, stock, profiles: withOddRows(value.profiles, oddProfiles) });
}

const LEGACY_KEYS = [
  LEGACY_STORAGE_KEYS.pantryItems,
  LEGACY_STORAGE_KEYS.pantryProfiles,
  LEGACY_STORAGE_KEYS.activePantryId,
  LEGACY_STORAGE_KEYS.loadedPantryIds,
];

const MIGRATION = {
  kind: "restore",
  sourceId: "legacy-pantry-migration-v3",
  note: "Opening pantry balances migrated from legacy Provendi storage.",
} as const;

interface LegacyPantries {
  readonly items: readonly PantryItem[];
  readonly profiles: readonly PantryProfile[];
  readonly activeId: string;
  readonly loadedIds: readonly string[];
  readonly oddItems: readonly unknown[];
  readonly oddProfiles: readonly unknown[];
}

/** Only a text that is no list at all stops here. Which pantry was open is no reason to lose what was in it. */
function readLegacyPantries(): LegacyPantries | undefined {
  const items = readStoredValue<readonly unknown[]>(LEGACY_STORAGE_KEYS.pantryItems, [], { validate: Array.isArray });
  const profiles = readStoredValue<readonly unknown[]>(LEGACY_STORAGE_KEYS.pantryProfiles, [], {
    validate: Array.isArray,
  });
  const activeId = readStoredValue(LEGACY_STORAGE_KEYS.activePantryId, MASTER_PANTRY_ID, { validate: isText });
  const loadedIds = readStoredValue<readonly string[]>(LEGACY_STORAGE_KEYS.loadedPantryIds, [], {
    validate: (value) => isListOf(value, isText),
  });
  const unreadable = [items, profiles].find(({ status }) => status === "malformed");
  if (unreadable) throw new Error(`Provendi stopped before changing unreadable pantry data: ${unreadable.error}`);
  if ([items, profiles, activeId, loadedIds].every(({ status }) => status === "missing")) return undefined;

  const oddItems: unknown[] = [];
  const pickItems = (list: readonly unknown[]) => {
    oddItems.push(...list.filter((item) => !isLegacyItem(item)));
    return (list.filter(isLegacyItem) as unknown as PantryItem[]).map(inTodaysUnit);
  };
  const soundProfiles = profiles.value.filter(isLegacyProfile) as unknown as PantryProfile[];
  return {
    items: pickItems(items.value),
    profiles: soundProfiles.map((profile) => ({ ...profile, items: pickItems(profile.items) })),
    activeId: activeId.value,
    loadedIds: loadedIds.value,
    oddItems,
    oddProfiles: profiles.value.filter((profile) => !isLegacyProfile(profile)),
  };
}

/** Three onions are there by their weight. */
function inTodaysUnit(item: PantryItem): PantryItem {
  const unit = getCatalogueItems().get(resolveConnectedMilIngredientId(item.id))?.unit ?? item.unit;
  const quantity = convertOldAmount(item.id, item.quantity, item.unit, unit);
  return quantity === undefined || unit === item.unit ? item : { ...item, quantity, unit };
}

function isLegacyItem(value: unknown): value is PlainRecord {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    isFilledText(value.name) &&
    isFiniteNumber(value.quantity) &&
    isText(value.unit)
  );
}

function isLegacyProfile(value: unknown): value is PlainRecord {
  return (
    isRecord(value) &&
    Array.isArray(value.items) &&
    isOptional(value.createdAt, isText) &&
    isPantryProfileRecord({ ...value, ingredientIds: [] })
  );
}

function mergePantries(legacy: LegacyPantries, current: PantryState | undefined): PantryState {
  const time = new Date().toISOString();
  const main = legacy.profiles.find(({ id, name }) => /^master(\s|$)/.test(`${id} ${name}`.trim().toLowerCase()));
  const toCurrentId = (id: string) => (id === main?.id ? MASTER_PANTRY_ID : id);

  const currentStock = new Map(current?.stock.map((item) => [item.id, item]));
  const stock = [...pickLegacyItems(legacy, main)].map((item) => {
    const newer = currentStock.get(item.id);
    currentStock.delete(item.id);
    return newer ?? item;
  });

  const currentProfiles = new Map(current?.profiles.map((profile) => [profile.id, profile]));
  const profiles = listLegacyProfiles(legacy, time).map((profile) => {
    const id = toCurrentId(profile.id);
    const newer = currentProfiles.get(id);
    currentProfiles.delete(id);
    return { ...profile, ...newer, ...joinLists(profile, newer), id };
  });
  const all = [...profiles, ...currentProfiles.values()];
  const isThere = (id: string | undefined): id is string => all.some((profile) => profile.id === id);
  const activePantryId =
    [current?.activePantryId, toCurrentId(legacy.activeId), MASTER_PANTRY_ID].find(isThere) ?? all[0]!.id;
  const loaded = [...(current?.loadedPantryIds ?? []), ...legacy.loadedIds.map(toCurrentId)].filter(isThere);
  return {
    ...(current ?? createEmptyPantryState(time)),
    stock: [...stock, ...currentStock.values()],
    profiles: all,
    activePantryId,
    loadedPantryIds: loaded.length > 0 ? [...new Set(loaded)] : [activePantryId],
  };
}

/** The newest copy of each ingredient, but the main pantry's where it holds one. */
function pickLegacyItems(
  { items, profiles }: LegacyPantries,
  main: PantryProfile | undefined,
): Iterable<PantryStockItem> {
  const picked = new Map<string, PantryItem>();
  for (const item of [...items, ...profiles.flatMap((profile) => profile.items)]) {
    const known = picked.get(item.id);
    if (!known || readTime(item) >= readTime(known)) picked.set(item.id, item);
  }
  for (const item of main?.items ?? []) picked.set(item.id, item);
  return [...picked.values()].map(toPantryStockItem);
}

function readTime({ updatedAt }: PantryItem): number {
  return Date.parse(updatedAt) || 0;
}

/** The first releases had one pantry, and no record of it. */
function listLegacyProfiles({ items, profiles }: LegacyPantries, time: string): PantryProfileRecord[] {
  const idsOf = (held: readonly PantryItem[]) => [
    ...new Set(held.filter(({ availableInPantry }) => availableInPantry !== false).map(({ id }) => id)),
  ];
  if (profiles.length === 0) {
    const [main] = createEmptyPantryState(time).profiles;
    return [items.length > 0 ? { ...main!, ingredientIds: idsOf(items) } : main!];
  }
  return profiles.map(({ items: held, ...profile }) => ({
    ...profile,
    ingredientIds: idsOf(held),
    createdAt: profile.createdAt || time,
    updatedAt: profile.updatedAt || time,
    ...(!profile.createdAt && { createdAtWasInferred: true }),
  }));
}

function joinLists(
  a: PantryProfileRecord,
  b: PantryProfileRecord | undefined,
): Pick<PantryProfileRecord, "ingredientIds" | "customCategoryPaths"> {
  return {
    ingredientIds: [...new Set([...a.ingredientIds, ...(b?.ingredientIds ?? [])])],
    customCategoryPaths: uniquePaths([...(a.customCategoryPaths ?? []), ...(b?.customCategoryPaths ?? [])]),
  };
}
