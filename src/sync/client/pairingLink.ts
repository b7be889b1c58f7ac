import { collapseSpaces } from "../../base/text";
import { isCompletePairingCode, normalizePairingCode } from "../service/pairingCode";

const PARAMETER = "join-household";
const NAME_MARK = "~device-name=";
const LONGEST_NAME = 60;

/** Opens the scanner of the Android app, which comes back with the code in the page's address. */
export const HOUSEHOLD_SCAN_ADDRESS = "provendi-ai://pair?scan=household";

export interface HouseholdInvitation {
  /** Complete, or empty. */
  readonly pairingCode: string;
  /** What this device is to be called, or empty. */
  readonly deviceName: string;
}

/** The address that opens the app on another device with the code filled in. */
export function buildJoinHouseholdLink(code: string, origin: string): string {
  if (!isCompletePairingCode(code)) throw new Error("A complete six-character pairing code is required.");
  const link = new URL("/framework/", origin);
  link.hash = `${PARAMETER}=${normalizePairingCode(code)}`;
  return link.href;
}

export function parseJoinHouseholdLink(fragment: string): HouseholdInvitation {
  const parameters = new URLSearchParams(fragment.replace(/^#/, ""));
  const [code = "", ...rest] = (parameters.get(PARAMETER) ?? "").split(NAME_MARK);
  const name = parameters.get("device-name") ?? rest.join(NAME_MARK);
  return {
    pairingCode: isCompletePairingCode(code) ? normalizePairingCode(code) : "",
    deviceName: collapseSpaces(name).slice(0, LONGEST_NAME),
  };
}
