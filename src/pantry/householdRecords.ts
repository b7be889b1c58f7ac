import { isBoolean, isFilledText, isFiniteNumber, isListOf, isOneOf, isRecord, isText } from "../base/guards";
import { compareCodeUnits } from "../base/order";
import { MASTER_PANTRY_ID, MY_PANTRY_ID, MY_PANTRY_NAME, STORAGE_KEYS } from "../storage/keys";
import {
  byText,
  idOfRow,
  placeById,
  type SharedRecord,
  type SharedStore,
  SINGLE_RECORD_ID,
} from "../sync/service/sharedStore";
import { isPantryDocument, isPantryProfileRecord, isStoredStockItem } from "./pantryGuard";
import { type PantryState, STORAGE_LOCATIONS } from "./pantryRecords";

/** Amounts travel as stock transactions only. */
const item: SharedRecord<PantryState> = {
  recordType: "pantry-item",
  label: "Pantry ingredient",
  list: ({ stock }) => stock,
  idOf: idOfRow,
  toPayload: (row) => {
    const { quantity: _quantity, updatedAt: _updatedAt, ...payload } = row as PantryState["stock"][number];
    return payload;
  },
  isValid: (payload, recordId) =>
    isRecord(payload) &&
    payload.id === recordId &&
    (isFilledText(payload.ingredientId) || isFilledText(payload.customName)) &&
    isText(payload.package) &&
    isFiniteNumber(payload.size) &&
    isOneOf(payload.storageLocation, STORAGE_LOCATIONS) &&
    [payload.notes, payload.createdAt].every(isText) &&
    isBoolean(payload.isCustom) &&
    isStoredStockItem({ ...payload, quantity: 0 }),
  joining: {
    together: [
      [
        "unit",
        "minimumStock",
        "package",
        "size",
        "defaultPurchaseUnit",
        "commonPurchaseSize",
        "commonPurchaseUnit",
        "packageLabel",
        "packageSizes",
        "purchaseRule",
        "roundShoppingToPackageSize",
      ],
      ["customName", "customCategory", "customSubCategory"],
    ],
  },
  place: (state, versions) => ({
    ...state,
    stock: placeById(state.stock, versions, (payload, before, { changedAt }) => ({
      ...payload,
      quantity: isFiniteNumber(before?.quantity) ? before.quantity : 0,
      updatedAt: changedAt,
    })),
  }),
};

const profile: SharedRecord<PantryState> = {
  recordType: "pantry-profile",
  label: "Pantry",
  list: ({ profiles }) => profiles,
  idOf: idOfRow,
  toCompared: (payload) => {
    if (!isPantryProfileRecord(payload)) return payload;
    const { id, name, ingredientIds, customCategoryPaths = [], createdAtWasInferred } = payload;
    const paths = customCategoryPaths.map(({ category, subCategory }) => ({ category, subCategory }));
    return {
      id,
      name,
      ingredientIds: [...new Set(ingredientIds)].sort(compareCodeUnits),
      customCategoryPaths: paths.sort((a, b) => compareCodeUnits(JSON.stringify(a), JSON.stringify(b))),
      createdAtWasInferred,
      receiptMembershipOverrides: payload.receiptMembershipOverrides?.length
        ? payload.receiptMembershipOverrides
        : undefined,
    };
  },
  isValid: (payload, recordId) => isPantryProfileRecord(payload) && payload.id === recordId,
  joining: { lists: { ingredientIds: byText, customCategoryPaths: byText, receiptMembershipOverrides: byText } },
  place: (state, versions) => ({ ...state, profiles: placeById(state.profiles, versions) }),
};

const selection: SharedRecord<PantryState> = {
  recordType: "pantry-selection",
  label: "Loaded pantry selection",
  list: (state) => [state],
  idOf: () => SINGLE_RECORD_ID,
  toPayload: (row) => {
    const { activePantryId, loadedPantryIds, retiredBuiltInPantryProfileIds = [] } = row as PantryState;
    return { activePantryId, loadedPantryIds, retiredBuiltInPantryProfileIds };
  },
  isValid: (payload, recordId) =>
    recordId === SINGLE_RECORD_ID &&
    isRecord(payload) &&
    isFilledText(payload.activePantryId) &&
    isListOf(payload.loadedPantryIds, isFilledText) &&
    (payload.retiredBuiltInPantryProfileIds === undefined ||
      isListOf(payload.retiredBuiltInPantryProfileIds, isFilledText)),
  joining: { lists: { loadedPantryIds: byText, retiredBuiltInPantryProfileIds: byText } },
  place: (state, versions) => {
    const payload = versions.get(SINGLE_RECORD_ID)?.payload as PantryState | undefined;
    if (!payload) return state;
    // A retired pantry never comes back, whoever has retired it.
    const retired = new Set([
      ...(state.retiredBuiltInPantryProfileIds ?? []),
      ...(payload.retiredBuiltInPantryProfileIds ?? []),
    ]);
    return {
      ...state,
      activePantryId: payload.activePantryId,
      loadedPantryIds: payload.loadedPantryIds,
      retiredBuiltInPantryProfileIds: retired.size > 0 ? [...retired] : undefined,
    };
  },
};

export const pantryStore: SharedStore<PantryState> = {
  key: STORAGE_KEYS.pantryState,
  domain: "pantry",
  untouched: {
    schemaVersion: 3,
    stock: [],
    // So that whoever stocks something first adds it to the household's pantry, and doesn't put a new one in its place.
    profiles: [{ id: MY_PANTRY_ID, name: MY_PANTRY_NAME, ingredientIds: [], customCategoryPaths: [] }],
    activePantryId: MASTER_PANTRY_ID,
    loadedPantryIds: [MASTER_PANTRY_ID],
    updatedAt: "",
  },
  isReadable: isPantryDocument,
  records: [profile, item, selection],
};
