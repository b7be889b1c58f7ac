import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { isUserAiIdentifier } from "./accountFailure";

const CHATGPT_PHOTO_ACCOUNT_KEY = STORAGE_KEYS.chatgptPhotoAccount;

/** The one ChatGPT account that reads product photos and till slips on this device. */
export function readChatgptPhotoAccountId(): string | undefined {
  const id = getDeviceStore()?.getItem(CHATGPT_PHOTO_ACCOUNT_KEY);
  return isUserAiIdentifier(id) ? id : undefined;
}

/** Without an id, none of them does. */
export function saveChatgptPhotoAccountId(id: string | undefined): void {
  if (isUserAiIdentifier(id)) getDeviceStore()?.setItem(CHATGPT_PHOTO_ACCOUNT_KEY, id);
  else getDeviceStore()?.removeItem(CHATGPT_PHOTO_ACCOUNT_KEY);
}
