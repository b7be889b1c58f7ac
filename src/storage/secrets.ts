import { base64FromBytes, bytesFromBase64 } from "../base/base64";
import { withPrivateConnections } from "./privateConnections";

const KEY_ID = "secrets-key";
const CIPHER = "AES-GCM";
const NONCE_BYTES = 12;
/** Begins every encrypted text, so that secrets which earlier versions kept in the clear can be told apart. */
const PREFIX = "aes-gcm:";

/** Turns a secret, such as a token, into text that may be stored anywhere. Only this device can read it back. */
export async function encryptSecret(secret: string): Promise<string> {
  const key = (await readKey()) ?? (await makeKey());
  const nonce = crypto.getRandomValues(new Uint8Array(NONCE_BYTES));
  const encrypted = await crypto.subtle.encrypt({ name: CIPHER, iv: nonce }, key, new TextEncoder().encode(secret));
  return `${PREFIX}${base64FromBytes(nonce)}:${base64FromBytes(new Uint8Array(encrypted))}`;
}

/**
 * The secret, or null where the text is damaged, was encrypted by another device or before this one was erased. Fails
 * when the device's database can't be read: the secret may still be good then.
 */
export async function decryptSecret(encrypted: string): Promise<string | null> {
  if (!isEncryptedSecret(encrypted)) return null;
  const [nonce, content] = encrypted.slice(PREFIX.length).split(":").map(bytesFromBase64);
  const key = await readKey();
  if (!key || !nonce || !content) return null;
  try {
    return new TextDecoder().decode(await crypto.subtle.decrypt({ name: CIPHER, iv: nonce }, key, content));
  } catch {
    return null;
  }
}

export function isEncryptedSecret(text: string): boolean {
  return text.startsWith(PREFIX);
}

/** Read anew each time: another window may have erased the device, and then a kept key would encrypt for nobody. */
async function readKey(): Promise<CryptoKey | null> {
  return keyOf(await withPrivateConnections("readonly", (store) => store.get(KEY_ID)));
}

/** Scripts can use the key but never see it. Where two windows make one together, the first stays. */
async function makeKey(): Promise<CryptoKey> {
  const made = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ["encrypt", "decrypt"]);
  return withPrivateConnections("readwrite", async (store) => {
    const present = keyOf(await store.get(KEY_ID));
    if (!present) await store.put({ id: KEY_ID, key: made });
    return present ?? made;
  });
}

function keyOf(record: unknown): CryptoKey | null {
  const key = (record as { key?: unknown } | undefined)?.key;
  return key instanceof CryptoKey ? key : null;
}
