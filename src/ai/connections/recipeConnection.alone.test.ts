/*
 * Checks that the id of a recipe connection stays the same while the connection lasts, that
 * another connection gets another id, and that disconnecting ends both the key and a reading under
 * way. Each test prepares the device and opens its window before it imports the modules it calls,
 * then goes through connecting, resolving and disconnecting in that order.
 */
import { expect, test, vi } from "vitest";
import { createDeferred } from "../../testing/deferred";
import { openTestWindow, prepareDevice, readReturnedState, testKey } from "./testing";

test("an approval ends with the connection that it was given for, and so does a reading", async () => {
  prepareDevice();
  // Both sign-ins get the same key, so the differing ids at the end can't come from the key
  // itself.
  vi.stubGlobal("fetch", async () => Response.json({ key: testKey("mine") }));
  const window = await openTestWindow();
  const connect = async () => window.completeOpenRouterSignIn("code", readReturnedState(await window.begin()));
  const { resolveRecipeConnectionKey } = await import("./recipeConnection");
  const { readRecipePhotosWithMiniMax } = await import("../reading/miniMax/miniMaxReader");

  expect(await resolveRecipeConnectionKey()).toBeNull();
  await connect();
  const first = await resolveRecipeConnectionKey();
  expect(first).toEqual({ key: testKey("mine"), connectionId: expect.stringMatching(/^openrouter:[\da-f]{64}$/) });
  expect(await resolveRecipeConnectionKey()).toEqual(first);

  // Resolved when the reader asks for its HTTP client, so the disconnect below comes while the
  // reading is under way and not before it.
  const asked = createDeferred<void>();
  const reading = readRecipePhotosWithMiniMax(["data:image/jpeg;base64,/9j/4A=="], {
    consent: {
      ownAccount: true,
      sendTheseRecipePhotos: true,
      standardMiniMaxDataPolicy: true,
      connectionId: first!.connectionId,
    },
    dependencies: {
      httpClient: () => {
        asked.resolve();
        // Never settles: the reading can't end by an answer, only by being aborted.
        return new Promise(() => {});
      },
    },
  });
  await asked.promise;
  // The expectation is attached before the disconnect, so the rejection already has a handler when
  // it comes.
  const ended = expect(reading).rejects.toMatchObject({ name: "AbortError" });
  await window.disconnectOpenRouter();
  await ended;

  expect(await resolveRecipeConnectionKey()).toBeNull();
  await connect();
  expect((await resolveRecipeConnectionKey())?.connectionId).not.toBe(first!.connectionId);
});

test("a connection that an earlier version kept for recipes counts until OpenRouter is disconnected", async () => {
  prepareDevice();
  const window = await openTestWindow();
  const { resolveRecipeConnectionKey } = await import("./recipeConnection");
  const { acceptUncheckedKey, readUncheckedKey } = await import("./earlierConnection");
  const { withPrivateConnections } = await import("../../storage/privateConnections");
  const key = testKey("old");
  const record = { id: "openrouter-recipe-pending", key, connectedAt: new Date(0).toISOString() };
  await withPrivateConnections("readwrite", (store) => store.put(record));
  // The stored record alone doesn't count. It becomes a connection only once its key has been
  // accepted below.
  expect(await resolveRecipeConnectionKey()).toBeNull();
  expect(await readUncheckedKey()).toBe(key);
  const accepted = await acceptUncheckedKey(key);
  expect(accepted).toMatchObject({ key });
  expect(await resolveRecipeConnectionKey()).toEqual(accepted);
  // Accepting must also leave no readable copy of the key in the store, so the whole content is
  // searched for it.
  const stored = await withPrivateConnections("readonly", (store) => store.getAll());
  expect(JSON.stringify(stored)).not.toContain(key);
  await window.disconnectOpenRouter();
  expect(await resolveRecipeConnectionKey()).toBeNull();
});
