/*
 * Runs encryption and decryption against an IndexedDB in memory. The database is deleted before
 * each test, so the first encryption in each has to make the device's key.
 */
import "fake-indexeddb/auto";
import { deleteDB } from "idb";
import { beforeEach, expect, it } from "vitest";
import { PRIVATE_CONNECTIONS_DATABASE, withPrivateConnections } from "./privateConnections";
import { decryptSecret, encryptSecret } from "./secrets";

beforeEach(() => deleteDB(PRIVATE_CONNECTIONS_DATABASE));

it("gives a secret back on this device, and never looks the same twice", async () => {
  // Both make the device's first key at once.
  const [first, second] = await Promise.all([encryptSecret("tökén-1"), encryptSecret("tökén-1")]);
  expect(first).not.toBe(second);
  expect(first).not.toContain("tök");
  // Both can be read only if the two calls settled on one key: `makeKey` keeps a key that is
  // already stored.
  expect(await Promise.all([decryptSecret(first), decryptSecret(second)])).toEqual(["tökén-1", "tökén-1"]);
});

it("has no secret for a text that is damaged, in the clear, or older than the device's erasure", async () => {
  const encrypted = await encryptSecret("token");
  // The last text has the end of its authentication tag replaced, so it is well formed but fails
  // to decrypt.
  for (const text of ["", "token", "aes-gcm:", "aes-gcm:?:?", `${encrypted.slice(0, -8)}AAAAAAA=`]) {
    expect(await decryptSecret(text), text).toBeNull();
  }
  await deleteDB(PRIVATE_CONNECTIONS_DATABASE);
  // Decrypting never makes a key, so the lost one simply gives null.
  expect(await decryptSecret(encrypted)).toBeNull();
});

it("keeps a key that no script can read", async () => {
  await encryptSecret("token");
  const records = (await withPrivateConnections("readonly", (store) => store.getAll())) as { key: CryptoKey }[];
  expect(records.map(({ key }) => key.extractable)).toEqual([false]);
});
