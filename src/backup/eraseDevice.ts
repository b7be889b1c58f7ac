import { messageOf } from "../base/errors";
import { ERASE_CONFIRMATION, ERASE_GUARD_HEADER, type EraseWarning } from "../device/eraseRequest";
import type { Erasure } from "../shell/pagePart";
import { clearStorageExceptDataEpoch, runDeviceDataReset } from "../storage/deviceReset";
import { assertDatabasesErasable, deleteDatabases } from "../storage/erasedDatabases";
import { STORAGE_KEYS } from "../storage/keys";
import { eraseRecipeMediaVault } from "../storage/media/vault/vaultUpkeep";
import { removeStoredValue, writeStoredValue } from "../storage/storedValues";
import { withStoredData } from "../storage/withStoredData";
import { removeStagedFiles } from "./staging";
import { isErasureUnfinished } from "./unfinishedErasure";

/**
 * Removes all that this device keeps, and answers with what remains elsewhere, if the user has to know. Fails with a
 * sentence that says what has become of the data.
 */
export function eraseProvendiDeviceData(
  erasures: readonly Erasure[],
  accepted: readonly EraseWarning[] = [],
): Promise<string> {
  return runDeviceDataReset(async () => {
    await assertDatabasesErasable();
    const said: string[] = [];
    const notices: string[] = [];
    try {
      const inTurn = [
        ...erasures.filter(({ goesFirst }) => goesFirst),
        ...erasures.filter(({ goesFirst }) => !goesFirst),
      ];
      for (const { run } of inTurn) {
        const outcome = await run(accepted);
        if (typeof outcome === "string") said.push(outcome);
        else if (outcome) notices.push(outcome.notice);
      }
      await eraseAll();
      return notices.join(" ");
    } catch (error) {
      said.push(...notices);
      if (said.length === 0) throw error;
      throw new Error([...said, UNFINISHED, messageOf(error, "")].join(" ").trim(), { cause: error });
    }
  });
}

const UNFINISHED = "Some data on this device could not be erased. Run Erase This Device again to finish.";

/** For a start that finds an erasure during which the browser ended. Fails with a sentence for the user. */
export function finishErasure(): Promise<void> {
  return runDeviceDataReset(async () => {
    // Another window may have been quicker.
    if (!isErasureUnfinished()) return;
    await eraseAll().catch((cause) => {
      throw new Error(`${UNFINISHED} ${messageOf(cause, "")}`.trim(), { cause });
    });
  });
}

/** Photos go first, and the records that name them last. A browser that ends in between goes on at its next start. */
async function eraseAll(): Promise<void> {
  await withStoredData(() => writeStoredValue(STORAGE_KEYS.unfinishedErase, true)).catch((error) => {
    // A full store is the one that most needs to be erased.
    console.warn("[Provendi] An erasure that is cut off could not be finished by itself.", error);
  });
  try {
    await tellServer();
    await eraseRecipeMediaVault();
    await removeStagedFiles();
    await deleteDatabases();
    await clearCaches();
    expireCookies();
    await withStoredData(() => clearStorageExceptDataEpoch());
    // Only now is the second copy empty, too.
    await withStoredData(() => removeStoredValue(STORAGE_KEYS.unfinishedErase));
  } catch (error) {
    // What is typed from now on must not be erased unasked.
    await withStoredData(() => removeStoredValue(STORAGE_KEYS.unfinishedErase)).catch((failure) => {
      console.error("[Provendi] The next start goes on with an erasure that has failed.", failure);
    });
    throw error;
  }
}

/** It forgets what it keeps for this browser. Without a network, that ends by itself. */
async function tellServer(): Promise<void> {
  if (!navigator.onLine) return;
  const headers = { [ERASE_GUARD_HEADER]: ERASE_CONFIRMATION };
  const signal = AbortSignal.timeout(5000);
  await fetch("/api/runtime-cache-reset", { method: "POST", cache: "no-store", headers, signal }).catch(
    () => undefined,
  );
}

const OWN_CACHES = /^provendi-ai/i;
/** These hold the app itself, without which it wouldn't open offline again. */
const APP_CACHES = /^provendi-ai-(shell|assets)-/i;

async function clearCaches(): Promise<void> {
  if (!globalThis.caches) return;
  const names = (await caches.keys()).filter((name) => OWN_CACHES.test(name.trim()));
  await Promise.all(names.map((name) => (APP_CACHES.test(name) ? forgetAddresses(name) : caches.delete(name))));
}

/** An opened address may tell of a recipe or a household. The app's own files have none like it. */
async function forgetAddresses(name: string): Promise<void> {
  const cache = await caches.open(name);
  const opened = (await cache.keys()).filter(({ url }) => new URL(url).search !== "");
  await Promise.all(opened.map((request) => cache.delete(request)));
}

function expireCookies(): void {
  const folders = location.pathname.split("/").filter(Boolean);
  const paths = ["/", ...folders.map((_, index) => `/${folders.slice(0, index + 1).join("/")}`)];
  for (const cookie of document.cookie.split(";")) {
    const name = cookie.split("=")[0]?.trim();
    // biome-ignore lint/suspicious/noDocumentCookie: not all browsers have the other interface
    if (name) for (const path of paths) document.cookie = `${name}=; Max-Age=0; Path=${path}; SameSite=Lax`;
  }
}
