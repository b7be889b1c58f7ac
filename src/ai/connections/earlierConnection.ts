import { isMoment, isRecord, isText, type PlainRecord } from "../../base/guards";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { withPrivateConnections } from "../../storage/privateConnections";
import { decryptSecret, encryptSecret, isEncryptedSecret } from "../../storage/secrets";
import { withStoredData } from "../../storage/withStoredData";
import { EARLIER_IDS, isOpenRouterAccountKey, NEWER_IDS } from "./connection";
import { readOpenRouterConnectionState } from "./connectionState";

const [ACTIVE_ID, PENDING_ID] = EARLIER_IDS;
const ACTIVE_KEY = STORAGE_KEYS.recipeConnectionActive;
const UUID = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

interface EarlierConnection {
  readonly key: string;
  readonly connectionId: string;
}

/** The connection that an earlier version kept for recipes alone. It counts until OpenRouter is connected or disconnected. */
export async function readEarlierConnection(): Promise<EarlierConnection | null> {
  const record = await readRecord(ACTIVE_ID);
  const connectionId = record?.connectionId;
  if (!record || !isText(connectionId) || !UUID.test(connectionId)) return null;
  return getDeviceStore()?.getItem(ACTIVE_KEY) === connectionId ? { key: record.openKey, connectionId } : null;
}

/** The key of one that was never checked. */
export async function readUncheckedKey(): Promise<string | null> {
  return (await readRecord(PENDING_ID))?.openKey ?? null;
}

/** The free reader has taken this key: from now on it reads recipes. */
export async function acceptUncheckedKey(key: string): Promise<EarlierConnection | null> {
  const record = await readRecord(PENDING_ID);
  if (record?.openKey !== key) return null;
  const connectionId = crypto.randomUUID();
  const { openKey: _, ...stored } = record;
  const isKept = await withPrivateConnections("readwrite", async (store) => {
    const now = await store.get(PENDING_ID);
    if (!isRecord(now) || now.key !== stored.key || (await isReplaced(store))) return false;
    await Promise.all([store.put({ ...stored, id: ACTIVE_ID, connectionId }), store.delete(PENDING_ID)]);
    return true;
  });
  if (!isKept) return null;
  await withStoredData(() => getDeviceStore()?.setItem(ACTIVE_KEY, connectionId));
  return { key, connectionId };
}

type Store = { get(id: string): Promise<unknown> };

async function isReplaced(store: Store): Promise<boolean> {
  const newer = await Promise.all(NEWER_IDS.map((id) => store.get(id)));
  return newer.some((record) => record !== undefined) || readOpenRouterConnectionState().state !== "legacy";
}

/** The record with its key in the clear. One that was stored so is sealed by the way. */
async function readRecord(id: string): Promise<(PlainRecord & { readonly openKey: string }) | null> {
  const record = await withPrivateConnections("readonly", async (store) =>
    (await isReplaced(store)) ? undefined : store.get(id),
  );
  if (!isRecord(record) || !isText(record.key) || !isMoment(record.connectedAt)) return null;
  if (isEncryptedSecret(record.key)) {
    const openKey = await decryptSecret(record.key);
    return isOpenRouterAccountKey(openKey) ? { ...record, openKey } : null;
  }
  const openKey = record.key;
  if (!isOpenRouterAccountKey(openKey)) return null;
  const key = await encryptSecret(openKey);
  await withPrivateConnections("readwrite", async (store) => {
    const now = await store.get(id);
    if (isRecord(now) && now.key === openKey) await store.put({ ...now, key });
  });
  return { ...record, key, openKey };
}
