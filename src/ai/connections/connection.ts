import { isMoment, isOneOf, isRecord, isText } from "../../base/guards";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { withPrivateConnections } from "../../storage/privateConnections";
import { decryptSecret, encryptSecret, isEncryptedSecret } from "../../storage/secrets";
import { withStoredData } from "../../storage/withStoredData";
import {
  AI_CONNECTION_EVENT,
  AI_DISCONNECTION_EVENT,
  fenceOf,
  type OpenRouterConnectionState,
  readConnectionRevision,
  readOpenRouterConnectionState,
  writeConnectionState,
} from "./connectionState";
import { forgetSignIn, type SignInGround } from "./keptSignIn";
import { RECIPE_READER_CHANGE_EVENT, removeRecipeReaderChoice } from "./recipeReaderChoice";
import { resetOpenRouterUsagePolicy } from "./usagePolicy";

/** The key of the user's own OpenRouter account. Only requests to OpenRouter see it. */
export interface OpenRouterConnectionRecord {
  readonly key: string;
  readonly connectedAt: string;
}

const KEY_ID = "openrouter";
/** Changes with every key stored or removed, in the same transaction. */
const GENERATION_ID = "openrouter-shared-generation";
const DISCONNECTED_ID = "openrouter-recipe-shared-disconnected";
/** Connections that earlier versions kept for recipes alone: the one in use, and one that was never checked. */
export const EARLIER_IDS = ["openrouter-recipe", "openrouter-recipe-pending"] as const;
/** Any of these takes their place. */
export const NEWER_IDS = [KEY_ID, DISCONNECTED_ID] as const;
/** Whoever relies on one particular connection compares this text. */
const RECIPE_CONNECTION_REVISION_KEY = STORAGE_KEYS.recipeConnectionRevision;

export function isOpenRouterAccountKey(value: unknown): value is string {
  return isText(value) && value.length <= 512 && /^sk-or-v1-[\w-]{20,}$/.test(value);
}

/** This device's connection, or null where there is none. Fails when the database can't be read. */
export async function readOpenRouterConnection(): Promise<OpenRouterConnectionRecord | null> {
  const stored = readStoredKey(await withPrivateConnections("readonly", (store) => store.get(KEY_ID)));
  if (!stored) return null;
  if (!isEncryptedSecret(stored.key)) {
    await encryptEarlierKey(stored.key).catch(() => undefined);
    return stored;
  }
  const key = await decryptSecret(stored.key);
  return isOpenRouterAccountKey(key) ? { ...stored, key } : null;
}

/** What a sign-in has to find again when it ends. Fails when the records of this device are damaged. */
export async function readOpenRouterDatabaseGeneration(): Promise<string> {
  return parseGeneration(await withPrivateConnections("readonly", (store) => store.get(GENERATION_ID)));
}

/** Stores the key that a sign-in has brought, unless the connection has changed since it began. */
export async function storeOpenRouterConnection(key: string, ground: SignInGround): Promise<void> {
  if (!isOpenRouterAccountKey(key)) throw new Error("OpenRouter returned an invalid account key.");
  // Comes first: a transaction ends as soon as anything but its store is waited for.
  const encrypted = await encryptSecret(key);
  const connectedAt = new Date().toISOString();
  const generation = crypto.randomUUID();
  let revision: string | undefined;
  try {
    await withPrivateConnections("readwrite", async (store) => {
      const before = parseGeneration(await store.get(GENERATION_ID));
      const state = readOpenRouterConnectionState();
      if (before !== ground.databaseGeneration || fenceOf(state) !== ground.connectionFence) {
        throw new Error("Another window has changed the connection.");
      }
      revision = state.revision;
      beginChange(revision, generation);
      await Promise.all([
        store.put({ id: KEY_ID, key: encrypted, connectedAt }),
        store.put({ id: GENERATION_ID, revision: generation, state: "active" }),
        ...EARLIER_IDS.map((id) => store.delete(id)),
      ]);
    });
  } catch (cause) {
    if (revision !== undefined) await settleOpenRouterConnection().catch(() => undefined);
    throw new Error("The OpenRouter connection changed before sign-in finished. Connect again.", { cause });
  }
  await finishChange({ revision: revision!, state: "active", connectedAt });
  window.dispatchEvent(new Event(AI_CONNECTION_EVENT));
}

/** Removes the key from this device. From then on, nothing that costs money is allowed either. */
export async function disconnectOpenRouter(): Promise<void> {
  const revision = crypto.randomUUID();
  try {
    await withStoredData(() => beginChange(revision, revision));
  } catch (cause) {
    const message =
      "The OpenRouter connection could not be changed safely. Allow storage on this device and try again.";
    throw new Error(message, { cause });
  }
  forgetSignIn();
  await withPrivateConnections("readwrite", (store) =>
    Promise.all([
      ...[KEY_ID, ...EARLIER_IDS].map((id) => store.delete(id)),
      store.put({ id: DISCONNECTED_ID, disconnectedAt: new Date().toISOString() }),
      store.put({ id: GENERATION_ID, revision, state: "disconnected" }),
    ]),
  );
  await finishChange({ revision, state: "disconnected" });
  window.dispatchEvent(new Event(AI_DISCONNECTION_EVENT));
}

/**
 * A window may close, or the store be full, while a key is stored or removed. The database knows what became of it.
 * Whatever another window is about to write comes out the same.
 */
export async function settleOpenRouterConnection(): Promise<void> {
  await withPrivateConnections("readwrite", async (store) => {
    const [held, generation] = await Promise.all([store.get(KEY_ID), store.get(GENERATION_ID)]);
    const state = readOpenRouterConnectionState();
    const settled = settle(state, readStoredKey(held), generation !== undefined);
    if (fenceOf(settled) !== fenceOf(state)) writeSettled(settled);
  });
}

/** Before a sign-in. What can't be read would refuse it for good, since without a key nobody can disconnect. */
export async function prepareForSignIn(): Promise<void> {
  await settleOpenRouterConnection();
  if (await readOpenRouterConnection()) return;
  const isReadable = await readOpenRouterDatabaseGeneration().then(
    () => readOpenRouterConnectionState().state !== "unavailable",
    () => false,
  );
  if (!isReadable) await disconnectOpenRouter();
}

function settle(
  state: OpenRouterConnectionState,
  held: OpenRouterConnectionRecord | null,
  hasGeneration: boolean,
): OpenRouterConnectionState {
  const revision = readConnectionRevision();
  const isEarlier = revision === "legacy" && !hasGeneration;
  if (held) {
    const isKnown = state.state === "legacy" && isEarlier;
    return isKnown ? state : { revision, state: "active", connectedAt: held.connectedAt };
  }
  if (state.state === "unavailable") return state;
  return { revision, state: isEarlier ? "legacy" : "disconnected" };
}

function beginChange(revision: string, change: string): void {
  const isNewRevision = revision === change;
  writeConnectionState({ revision, state: "changing" }, { isNewRevision });
  getDeviceStore()?.setItem(RECIPE_CONNECTION_REVISION_KEY, change);
  removeRecipeReaderChoice();
  window.dispatchEvent(new Event(RECIPE_READER_CHANGE_EVENT));
}

/** Where the revision has moved on, a newer change owns the state. */
async function finishChange(finished: OpenRouterConnectionState): Promise<void> {
  try {
    await withStoredData(() => {
      if (readConnectionRevision() === finished.revision) writeSettled(finished);
    });
  } catch (cause) {
    const message = "The OpenRouter connection needs to be checked again. Close and reopen Provendi, then reconnect.";
    throw new Error(message, { cause });
  }
}

function writeSettled(state: OpenRouterConnectionState): void {
  if (state.state !== "active") resetOpenRouterUsagePolicy();
  writeConnectionState(state);
}

async function encryptEarlierKey(key: string): Promise<void> {
  const encrypted = await encryptSecret(key);
  await withPrivateConnections("readwrite", async (store) => {
    const record = await store.get(KEY_ID);
    if (isRecord(record) && record.key === key) await store.put({ ...record, key: encrypted });
  });
}

/** The record as it lies in the database: its key is encrypted, or in the clear if an earlier version has stored it. */
function readStoredKey(record: unknown): OpenRouterConnectionRecord | null {
  if (!isRecord(record) || !isText(record.key)) return null;
  if (!isEncryptedSecret(record.key) && !isOpenRouterAccountKey(record.key)) return null;
  const connectedAt = isMoment(record.connectedAt) ? record.connectedAt : new Date(0).toISOString();
  return { key: record.key, connectedAt };
}

function parseGeneration(record: unknown): string {
  if (record === undefined) return "legacy";
  if (isRecord(record) && isOneOf(record.state, ["active", "disconnected"]) && isText(record.revision)) {
    if (/^[\da-f-]{36}$/i.test(record.revision)) return record.revision;
  }
  throw new Error("The OpenRouter connection could not be checked. Connect again.");
}
