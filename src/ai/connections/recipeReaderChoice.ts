import { isMoment, isRecord, isText, parseJson } from "../../base/guards";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";

/** What a reading of recipe photos needs to know. Empty for the usual reader. */
export type RecipeReaderSettings =
  | { readonly reader?: undefined }
  | {
      readonly reader: "google-drive";
      readonly googleDriveConsent: { readonly connectionId: string; readonly sendRecipeAndReceiptPhotos: true };
    }
  | {
      readonly reader: "minimax";
      readonly miniMaxConsent: {
        readonly ownAccount: true;
        readonly sendTheseRecipePhotos: true;
        readonly standardMiniMaxDataPolicy: true;
        readonly connectionId: string;
      };
    };

const RECIPE_READER_CHOICE_KEY = STORAGE_KEYS.recipeReader;
/** Tells this window that the choice was saved or removed. */
export const RECIPE_READER_CHANGE_EVENT = "provendi-recipe-reader-change";

/** The approvals that each choice is stored with. Without all of them it doesn't hold. */
const APPROVALS = {
  "google-drive": { version: 1, reader: "google-drive", sendRecipeAndReceiptPhotos: true },
  minimax: {
    version: 1,
    reader: "minimax",
    consentVersion: 2,
    ownAccount: true,
    futureRecipePhotoApproval: true,
    standardMiniMaxDataPolicy: true,
  },
} as const;

export function readRecipeReaderChoice(): RecipeReaderSettings {
  const stored = parseJson(getDeviceStore()?.getItem(RECIPE_READER_CHOICE_KEY) ?? "");
  if (!isRecord(stored) || !isMoment(stored.approvedAt)) return {};
  const { connectionId } = stored;
  const isApproved = (reader: keyof typeof APPROVALS) =>
    Object.entries(APPROVALS[reader]).every(([name, value]) => stored[name] === value);
  if (isDriveConnectionId(connectionId) && isApproved("google-drive")) {
    return { reader: "google-drive", googleDriveConsent: { connectionId, sendRecipeAndReceiptPhotos: true } };
  }
  if (isRecipeConnectionId(connectionId) && isApproved("minimax")) {
    const approvals = { ownAccount: true, sendTheseRecipePhotos: true, standardMiniMaxDataPolicy: true } as const;
    return { reader: "minimax", miniMaxConsent: { ...approvals, connectionId } };
  }
  return {};
}

/** Saves which reader reads recipe photos: "current" is the usual one. The others need an approval for a connection. */
export function saveRecipeReaderChoice(
  reader: "current" | "minimax" | "google-drive",
  approved = false,
  connectionId = "",
): void {
  if (reader === "minimax") {
    if (!approved)
      throw new Error("Approve your own account and MiniMax’s photo handling before choosing this reader.");
    if (!isRecipeConnectionId(connectionId)) {
      throw new Error("Check this recipe connection before choosing MiniMax.");
    }
  }
  if (reader === "google-drive" && !(approved && isDriveConnectionId(connectionId))) {
    throw new Error("Connect Google and approve photo reading before choosing it.");
  }
  try {
    if (reader === "current") removeRecipeReaderChoice();
    else {
      const choice = { ...APPROVALS[reader], connectionId, approvedAt: new Date().toISOString() };
      getDeviceStore()?.setItem(RECIPE_READER_CHOICE_KEY, JSON.stringify(choice));
    }
  } catch (cause) {
    const message = "Provendi could not remember your recipe reader. Allow storage on this device and try again.";
    throw new Error(message, { cause });
  }
  window.dispatchEvent(new Event(RECIPE_READER_CHANGE_EVENT));
}

/** Back to the usual reader: an approval ends with the connection that it was given for. */
export function removeRecipeReaderChoice(): void {
  getDeviceStore()?.removeItem(RECIPE_READER_CHOICE_KEY);
}

const DERIVED_ID = /^openrouter:[0-9a-f]{64}$/;
const RANDOM_ID = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

/** An id derived from the OpenRouter connection, or the random one of an earlier version's recipe connection. */
export function isRecipeConnectionId(value: unknown): value is string {
  return isText(value) && (DERIVED_ID.test(value) || RANDOM_ID.test(value));
}

function isDriveConnectionId(value: unknown): value is string {
  return isText(value) && /^[A-Za-z0-9_.:-]{1,160}$/.test(value);
}
