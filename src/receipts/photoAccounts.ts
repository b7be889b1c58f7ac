import { readChatgptPhotoAccountId } from "../ai/accounts/chatgptPhotoAccount";
import { isPoeReaderEnabled, readPhotosWithPoe } from "../ai/accounts/poe/poeReader";
import { transcribePhotoWithChatgpt } from "../ai/accounts/readPhotosWithChatgpt";
import { prepareCapturedScanImage } from "../storage/media/imagePreparation";

/** What is photographed after shopping. */
type PhotoKind = "product" | "receipt";

/** A reader of the user's own, chosen for such photos in place of the app's own reading. */
export type PhotoAccount = "chatgpt" | "poe";
export const PHOTO_ACCOUNT_NAMES: Readonly<Record<PhotoAccount, string>> = { chatgpt: "ChatGPT", poe: "Poe" };

export function readChosenPhotoAccount(kind: PhotoKind): PhotoAccount | undefined {
  if (readChatgptPhotoAccountId()) return "chatgpt";
  return isPoeReaderEnabled(kind) ? "poe" : undefined;
}

interface AccountReadingRequest {
  readonly kind: PhotoKind;
  /** What Poe is asked. ChatGPT is asked by its own server. */
  readonly prompt: string;
  /** Data URLs, in page order. */
  readonly photos: readonly string[];
  readonly signal: AbortSignal;
}

/** The text that the chosen account reads in the photos. None leave once it isn't chosen any more. */
export async function readWithPhotoAccount(account: PhotoAccount, request: AccountReadingRequest): Promise<string> {
  return account === "poe" ? readPhotosWithPoe(request) : readPhotosWithChatgptAccount(request);
}

const LONGEST_SIDE = 2400;

async function readPhotosWithChatgptAccount({ kind, photos, signal }: AccountReadingRequest): Promise<string> {
  const accountId = readChatgptPhotoAccountId();
  const requireChosen = () => {
    signal.throwIfAborted();
    if (accountId && readChatgptPhotoAccountId() === accountId) return accountId;
    throw new Error("Choose ChatGPT for photos in Account & Connections. Your original photos are saved.");
  };
  requireChosen();
  if (photos.length < 1 || photos.length > 8) {
    throw new Error("ChatGPT can read one to eight photos together. Your original photos are saved.");
  }
  const prepared: string[] = [];
  for (const photo of photos) {
    prepared.push(await prepareCapturedScanImage(photo, LONGEST_SIDE));
    requireChosen();
  }
  return (await transcribePhotoWithChatgpt(kind, requireChosen(), prepared, signal)).text;
}
