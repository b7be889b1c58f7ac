import { isRecord } from "../../base/guards";

/** How long completed shopping trips are kept. A limit of null keeps them whatever their age or number. */
export interface ShoppingTripCleanupPolicy {
  enabled: boolean;
  daysToKeep: number | null;
  maxCompletedTrips: number | null;
}

/** The policy as the household settings carry it: all three members, or none. */
export interface ShoppingTripCleanupFields {
  shoppingTripCleanupEnabled: boolean;
  shoppingTripCleanupDaysToKeep: number | null;
  shoppingTripCleanupMaxCompletedTrips: number | null;
}

export type ShoppingTripCleanupSettings =
  | { state: "absent" }
  | { state: "invalid"; error: string }
  | { state: "valid"; policy: ShoppingTripCleanupPolicy; fields: ShoppingTripCleanupFields };

export const SHOPPING_TRIP_CLEANUP_FIELDS = [
  "shoppingTripCleanupEnabled",
  "shoppingTripCleanupDaysToKeep",
  "shoppingTripCleanupMaxCompletedTrips",
] as const satisfies readonly (keyof ShoppingTripCleanupFields)[];

/** Reads the policy out of household settings. What is there only in part, or makes no sense, is invalid. */
export function parseShoppingTripCleanupSettings(settings: unknown): ShoppingTripCleanupSettings {
  if (!isRecord(settings) || SHOPPING_TRIP_CLEANUP_FIELDS.every((field) => settings[field] === undefined)) {
    return { state: "absent" };
  }
  const policy = {
    enabled: settings.shoppingTripCleanupEnabled,
    daysToKeep: settings.shoppingTripCleanupDaysToKeep,
    maxCompletedTrips: settings.shoppingTripCleanupMaxCompletedTrips,
  };
  if (!isShoppingTripCleanupPolicy(policy)) {
    return {
      state: "invalid",
      error: "Shared Shopping Trip cleanup settings could not be read safely. No trips were removed.",
    };
  }
  return {
    state: "valid",
    policy,
    fields: {
      shoppingTripCleanupEnabled: policy.enabled,
      shoppingTripCleanupDaysToKeep: policy.daysToKeep,
      shoppingTripCleanupMaxCompletedTrips: policy.maxCompletedTrips,
    },
  };
}

/** A policy in force needs at least one limit; one switched off may keep its limits for later. */
function isShoppingTripCleanupPolicy(value: unknown): value is ShoppingTripCleanupPolicy {
  if (!isRecord(value) || typeof value.enabled !== "boolean") return false;
  const { enabled, daysToKeep, maxCompletedTrips } = value;
  if (!isLimit(daysToKeep) || !isLimit(maxCompletedTrips)) return false;
  return !enabled || daysToKeep !== null || maxCompletedTrips !== null;
}

function isLimit(value: unknown): value is number | null {
  return value === null || (Number.isSafeInteger(value) && (value as number) >= 1);
}
