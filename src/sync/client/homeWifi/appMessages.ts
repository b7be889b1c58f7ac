import { isFilledText, isMoment, isOneOf, isOptional, isRecord, isText } from "../../../base/guards";
import {
  hasOnly,
  isHouseholdIdentifier,
  isMembershipReceipt,
  isPairingBinding,
  type MembershipReceipt,
  type PairingBinding,
} from "../../service/nativeConnection";
import { normalizeDeviceName } from "../deviceNames";
import { CONNECT_STEPS } from "./connectStatus";

/** What the apps say to their pages, once they have found each other. */
export type AppMessage =
  | { readonly type: "connect-started" | "reconnected" }
  | { readonly type: "progress"; readonly stage: (typeof CONNECT_STEPS)[number]; readonly message: string }
  | { readonly type: "failed"; readonly binding?: PairingBinding; readonly message?: string }
  | { readonly type: "membership-committed"; readonly receipt: MembershipReceipt }
  | HouseholdNeeded
  | HouseholdOffer;

/** To the computer: the confirmed phone needs a household. */
export interface HouseholdNeeded {
  readonly type: "household-needed";
  readonly binding: PairingBinding;
  readonly peerName: string;
  /** The phone has one already. */
  readonly peerHouseholdId?: string;
}

/** To the phone: the household to join, with the invitation unless it belongs to it already. */
export interface HouseholdOffer {
  readonly type: "household-offer";
  readonly binding: PairingBinding;
  readonly householdId: string;
  readonly householdName: string;
  readonly pairingCode?: string;
  readonly expiresAt?: string;
}

const FORMS: Readonly<Record<AppMessage["type"], (message: Record<string, unknown>) => boolean>> = {
  "connect-started": (message) => hasMembers(message, []),
  reconnected: () => true,
  progress: (message) =>
    hasMembers(message, ["stage", "message"]) &&
    isOneOf(message.stage, CONNECT_STEPS) &&
    isFilledText(message.message) &&
    message.message.length <= 240,
  failed: ({ binding, message }) => isOptional(binding, isPairingBinding) && isOptional(message, isText),
  "membership-committed": ({ receipt }) => isMembershipReceipt(receipt),
  "household-needed": (message) =>
    hasMembers(message, ["binding", "peerName", "peerHouseholdId"]) &&
    isPairingBinding(message.binding) &&
    isDeviceName(message.peerName) &&
    isOptional(message.peerHouseholdId, isHouseholdIdentifier),
  "household-offer": (message) =>
    hasMembers(message, ["binding", "householdId", "householdName", "pairingCode", "expiresAt"]) &&
    isPairingBinding(message.binding) &&
    isHouseholdIdentifier(message.householdId) &&
    isFilledText(message.householdName) &&
    message.householdName.length <= 80 &&
    (message.pairingCode === undefined
      ? message.expiresAt === undefined
      : isText(message.pairingCode) && /^[A-Z\d]{6}$/.test(message.pairingCode) && isMoment(message.expiresAt)),
};

/** Nothing for what isn't exactly a message of today's apps. */
export function parseAppMessage(value: unknown): AppMessage | undefined {
  if (!isRecord(value) || value.v !== 2 || !isOneOf(value.type, Object.keys(FORMS) as AppMessage["type"][])) return;
  return FORMS[value.type](value) ? (value as unknown as AppMessage) : undefined;
}

function hasMembers(message: Record<string, unknown>, names: readonly string[]): boolean {
  return hasOnly(message, ["v", "type", ...names]);
}

function isDeviceName(value: unknown): boolean {
  try {
    return isText(value) && normalizeDeviceName(value) === value;
  } catch {
    return false;
  }
}
