import { beforeEach, expect, test, vi } from "vitest";
import { withPrivateConnections } from "../../storage/privateConnections";
import { openTestWindow, prepareDevice, readReturnedState, testKey } from "./testing";

const REVISION_KEY = "provendi.openrouter.connection.revision.v1";
const STATE_KEY = "provendi.openrouter.connection.state.v1";
const GENERATION = "openrouter-shared-generation";

type TestWindow = Awaited<ReturnType<typeof openTestWindow>>;

let store: Storage;
let window: TestWindow;
beforeEach(async () => {
  store = prepareDevice();
  vi.stubGlobal("fetch", async () => Response.json({ key: testKey("mine") }));
  window = await openTestWindow();
});

const connect = async (opened: TestWindow) =>
  opened.completeOpenRouterSignIn("code", readReturnedState(await opened.begin()));
const put = (record: object) => withPrivateConnections("readwrite", (records) => records.put(record));

test("a disconnect takes the key, the consent to pay and the sign-in under way", async () => {
  await connect(window);
  store.setItem("provendi.ai.openrouter.usage-policy.v1", "allow-paid");
  const state = readReturnedState(await window.begin());
  await window.disconnectOpenRouter();
  expect(await window.readOpenRouterConnection()).toBeNull();
  expect(window.readOpenRouterConnectionState().state).toBe("disconnected");
  expect(store.getItem("provendi.ai.openrouter.usage-policy.v1")).toBeNull();
  await expect(window.completeOpenRouterSignIn("code", state)).rejects.toThrow("could not be matched");
});

test("a disconnect in another window ends a sign-in before anything is sent", async () => {
  const state = readReturnedState(await window.begin());
  const other = await openTestWindow();
  await other.disconnectOpenRouter();
  window.enter();
  await expect(window.completeOpenRouterSignIn("code", state)).rejects.toThrow("The OpenRouter connection changed.");
});

test.each([
  { cut: "while a key was stored", connected: true },
  { cut: "while the key was removed", connected: false },
])("a browser killed $cut locks nobody out", async ({ connected }) => {
  await connect(window);
  if (!connected) await window.disconnectOpenRouter();
  const revision = store.getItem(REVISION_KEY) ?? "legacy";
  for (const key of [STATE_KEY, `${STATE_KEY}:${revision}`]) {
    store.setItem(key, JSON.stringify({ version: 1, revision, state: "changing" }));
  }
  window = await openTestWindow();
  await window.settleOpenRouterConnection();
  expect(window.readOpenRouterConnectionState()).toMatchObject(
    connected
      ? { state: "active", connectedAt: (await window.readOpenRouterConnection())?.connectedAt }
      : { state: "disconnected" },
  );
  await connect(window);
});

test.each([
  ["a damaged state", () => store.setItem(STATE_KEY, "{")],
  ["a state that was never written", () => store.setItem(REVISION_KEY, crypto.randomUUID())],
  ["a damaged generation", () => put({ id: GENERATION, revision: "?", state: "active" })],
])("%s without a key gives way to a new sign-in", async (_, damage) => {
  await damage();
  await connect(window);
  expect(window.readOpenRouterConnectionState().state).toBe("active");
});

test("a full store is told, and the connection recovers once there is room", async () => {
  await connect(window);
  const full = vi.spyOn(store, "setItem").mockImplementation(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  await expect(window.disconnectOpenRouter()).rejects.toThrow("Allow storage on this device and try again.");
  expect(window.readOpenRouterConnectionState().state).toBe("unavailable");
  full.mockRestore();
  await window.settleOpenRouterConnection();
  expect(window.readOpenRouterConnectionState().state).toBe("active");
});

test("an earlier version's key is still good, and no longer lies in the clear", async () => {
  await put({ id: "openrouter", key: testKey("old"), connectedAt: "2026-01-01T00:00:00.000Z" });
  expect((await window.readOpenRouterConnection())?.key).toBe(testKey("old"));
  const record = await withPrivateConnections("readonly", (records) => records.get("openrouter"));
  expect(JSON.stringify(record)).not.toContain("old");
  expect((await window.readOpenRouterConnection())?.key).toBe(testKey("old"));
});

test.each([
  [testKey("good"), true],
  ["sk-or-v1-tooshort", false],
  [`${testKey("bad")}=`, false],
  [testKey("a".repeat(504)), false],
])("%s", (key, isKey) => {
  expect(window.isOpenRouterAccountKey(key)).toBe(isKey);
});
