import type { EraseWarning } from "../../device/eraseRequest";
import type { Erasure } from "../../shell/pagePart";
import { eraseDriveReaderLocal, readDriveReaderStatus } from "../accounts/drive/driveConnection";
import { erasePoeReaderLocal } from "../accounts/poe/poeReader";
import { hasSavedAccounts } from "../accounts/savedAccounts";
import { eraseUserAiAccounts, readUserAiAccounts } from "../accounts/userAccounts";
import { readRecipeReaderChoice } from "./recipeReaderChoice";

const DRIVE_ERASED =
  "Google photo reading was removed from this app. Google permission and its managed cache may remain; revoking access can affect other Provendi Google connections.";

/** Removes the user's AI accounts, which only the app's server can take out of this browser. */
const eraseAccounts: Erasure = { findWarning, run };
export default eraseAccounts;

/** A device that has no accounts can be erased wherever it is. */
const mayHoldAny = () => hasSavedAccounts() || readRecipeReaderChoice().reader === "google-drive";

async function findWarning(): Promise<EraseWarning | undefined> {
  if (mayHoldAny() && !(await readUserAiAccounts().catch(() => undefined))) return UNREACHABLE;
  const status = await readDriveReaderStatus().catch(() => undefined);
  if (status?.requiresUnverifiedCleanupConfirmation) return UNVERIFIED_CLEANUP;
  if (status?.connection.state !== "recovery-required") return undefined;
  throw new Error(
    "Finish the temporary Google document recovery in Account & Connections before erasing this device. Your local records are kept.",
  );
}

async function run(accepted: readonly EraseWarning[]): Promise<{ readonly notice: string } | undefined> {
  const status = await readUserAiAccounts().catch((cause) => {
    if (mayHoldAny() && !accepted.includes(UNREACHABLE)) throw new Error(UNREACHABLE.text, { cause });
  });
  if (!status) return mayHoldAny() ? { notice: LEFT_BEHIND } : undefined;
  const notices: string[] = [];
  if (status.supported) {
    const { revocationConfirmed, message } = await eraseUserAiAccounts();
    if (!revocationConfirmed) notices.push(message);
  }
  await erasePoeReaderLocal();
  const confirmUnverifiedRemoteCleanup = accepted.includes(UNVERIFIED_CLEANUP);
  if (await eraseDriveReaderLocal({ confirmUnverifiedRemoteCleanup })) notices.push(DRIVE_ERASED);
  return notices.length > 0 ? { notice: notices.join(" ") } : undefined;
}

/** A server that is gone for good must not keep the device's data for ever. */
const UNREACHABLE: EraseWarning = {
  title: "Your AI accounts can't be removed",
  text: "Only Provendi's server can take your AI accounts out of this browser, and it could not be reached. Reconnect and try again, so that nothing of them remains.",
  agreement: "Erase without it. I will clear this site's data in my browser myself.",
};
const LEFT_BEHIND =
  "Your AI accounts may still lie in this browser, encrypted. Clear this site's data in your browser's settings to remove them.";

/** What the reader has to clean up in Google Drive is lost with its record. */
const UNVERIFIED_CLEANUP: EraseWarning = {
  title: "Google temporary-document cleanup cannot be verified",
  text: "The saved Google recovery record cannot be read. A temporary document may remain in Google Drive. Erasing discards the damaged record and its saved Google connection, so that the document can no longer be identified or checked from it. This does not revoke Google permission or remove any remaining Google document.",
  agreement:
    "I understand that an unverified temporary Google document may remain, and I want to discard the damaged local Google record and erase this device anyway.",
};
