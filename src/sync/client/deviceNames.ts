import { nameOtherDevice } from "../../device/deviceProfile";

const LONGEST = 80;
/** Control characters, marks that turn the text around them, and halves of characters. */
const REFUSED = /[\u0000-\u001f\u007f-\u009f\u061c\u200e\u200f\u2028-\u202e\u2066-\u2069\ufeff]|\p{Surrogate}/u;
const SPACES = /[ \u00a0\u1680\u2000-\u200a\u202f\u205f\u3000]+/g;

/** A device's name as others may be shown it. Fails with a sentence for the user. */
export function normalizeDeviceName(name: string): string {
  const composed = name.normalize("NFC");
  if (REFUSED.test(composed)) throw new Error("Choose a plain device name without control characters.");
  const normalized = composed.replace(SPACES, " ").trim();
  if (!normalized || normalized.length > LONGEST) throw new Error("Choose a device name of 1 to 80 characters.");
  return normalized;
}

/** What a household is called unless its user has a better name. A device that nobody has named gives it none. */
export function suggestHouseholdName(displayName: string): string {
  return nameOtherDevice(displayName) === displayName ? `${displayName} Household` : "Our Household";
}
