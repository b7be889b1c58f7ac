import { webcrypto } from "node:crypto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { withPrivateConnections } from "../../storage/privateConnections";
import { openTestWindow, prepareDevice, readReturnedState, testKey } from "./testing";

const exchange = vi.fn<typeof fetch>();
const giveKey = (name: string) => exchange.mockImplementationOnce(async () => Response.json({ key: testKey(name) }));

let store: Storage;
beforeEach(() => {
  store = prepareDevice();
  exchange.mockReset();
  vi.stubGlobal("fetch", exchange);
});
afterEach(() => void vi.useRealTimers());

test("a sign-in brings the account's key to this device, once, and nothing shows it", async () => {
  const window = await openTestWindow();
  const page = await window.begin("/framework/?screen=account-connections");
  const state = readReturnedState(page);
  expect(page.href).toMatch(/^https:\/\/openrouter\.ai\/auth\?/);
  expect(page.searchParams.get("code_challenge_method")).toBe("S256");

  giveKey("mine");
  expect(await window.completeOpenRouterSignIn("code", state)).toBe("/framework/?screen=account-connections");
  const [address, request] = exchange.mock.lastCall!;
  expect(address).toBe("https://openrouter.ai/api/v1/auth/keys");
  const { code, code_verifier } = JSON.parse(String(request?.body));
  const digest = await webcrypto.subtle.digest("SHA-256", Buffer.from(code_verifier));
  expect([code, Buffer.from(digest).toString("base64url")]).toEqual(["code", page.searchParams.get("code_challenge")]);
  expect((await window.readOpenRouterConnection())?.key).toBe(testKey("mine"));
  expect(window.readOpenRouterConnectionState().state).toBe("active");

  await expect(window.completeOpenRouterSignIn("code", state)).rejects.toThrow("could not be matched to Provendi");
  expect(exchange).toHaveBeenCalledTimes(1);
  const records = await withPrivateConnections("readonly", (records) => records.getAll());
  const texts = [store, window.session].flatMap((kept) =>
    Array.from(kept, (_, index) => kept.getItem(kept.key(index)!)),
  );
  expect(JSON.stringify([records, texts])).not.toContain(testKey("mine").slice(9));
});

test.each([
  { what: "another state", state: "a".repeat(32), error: "matched to this device" },
  { what: "a code with =", code: "abc=", error: "usable sign-in" },
  { what: "a code too long", code: "a".repeat(2049), error: "usable sign-in" },
])("$what is refused before anything is sent, and the right answer still counts", async ({ state, code, error }) => {
  const window = await openTestWindow();
  const right = readReturnedState(await window.begin());
  await expect(window.completeOpenRouterSignIn(code ?? "code", state ?? right)).rejects.toThrow(error);
  expect(exchange).not.toHaveBeenCalled();
  giveKey("mine");
  expect(await window.completeOpenRouterSignIn("code", right)).toBe("/framework/");
});

test.each([
  [900_000, null],
  [900_001, "expired"],
  [-30_000, null],
  [-30_001, "expired"],
])("a sign-in %i ms old", async (age, error) => {
  const window = await openTestWindow();
  const state = readReturnedState(await window.begin());
  const { createdAt } = JSON.parse(window.session.getItem("provendi-ai.openrouter.pkce.v1")!);
  vi.spyOn(Date, "now").mockReturnValue(createdAt + age);
  giveKey("mine");
  const done = window.completeOpenRouterSignIn("code", state);
  if (error) await expect(done).rejects.toThrow(error);
  else await done;
  vi.mocked(Date.now).mockRestore();
});

test("without a network, or with an answer that has no key, the user hears a sentence", async () => {
  const window = await openTestWindow();
  const complete = async () => window.completeOpenRouterSignIn("code", readReturnedState(await window.begin()));
  exchange.mockRejectedValueOnce(new TypeError("Failed to fetch"));
  await expect(complete()).rejects.toThrow("OpenRouter could not be connected.");
  exchange.mockResolvedValueOnce(Response.json({ error: { code: 403, message: "no" } }, { status: 400 }));
  await expect(complete()).rejects.toThrow("Reconnect OpenRouter and try again. (status 403)");
  exchange.mockResolvedValueOnce(Response.json({ key: "short" }));
  await expect(complete()).rejects.toThrow("OpenRouter could not complete the connection.");
  expect(await window.readOpenRouterConnection()).toBeNull();
});

test("a window without a network, or that can't keep the sign-in, never sends the user away", async () => {
  const window = await openTestWindow();
  vi.stubGlobal("navigator", { onLine: false });
  await expect(window.begin()).rejects.toThrow("This device is offline.");
  vi.stubGlobal("navigator", { onLine: true });
  vi.spyOn(window.session, "setItem").mockImplementation(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  await expect(window.begin()).rejects.toThrow("full");
});

test("two windows finish their sign-ins together: the key stored first stays", async () => {
  const [first, second] = [await openTestWindow(), await openTestWindow()];
  first.enter();
  const firstState = readReturnedState(await first.begin());
  second.enter();
  const secondState = readReturnedState(await second.begin());

  // Both have their answers before either has stored its key.
  const answers: ((answer: Response) => void)[] = [];
  exchange.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  first.enter();
  const firstDone = first.completeOpenRouterSignIn("one", firstState);
  second.enter();
  const secondDone = second.completeOpenRouterSignIn("two", secondState);
  answers[0]!(Response.json({ key: testKey("first") }));
  answers[1]!(Response.json({ key: testKey("second") }));
  const ends = await Promise.allSettled([firstDone, secondDone]);
  // Which of them it is depends on whose key is encrypted sooner.
  const winner = ends.findIndex(({ status }) => status === "fulfilled");
  expect(ends.filter(({ status }) => status === "fulfilled")).toHaveLength(1);
  expect((await second.readOpenRouterConnection())?.key).toBe(testKey(["first", "second"][winner]!));
  expect(second.readOpenRouterConnectionState().state).toBe("active");
});

test.each([
  ["http://localhost:4310", "http://localhost:4310/openrouter/callback?state=s"],
  ["http://provendi.localhost:4310", "http://localhost:4310/openrouter/callback?host=provendi.localhost&state=s"],
  ["https://kitchen.example", "https://kitchen.example/openrouter/callback?state=s"],
])("%s is called back at an address that OpenRouter takes", async (origin, address) => {
  const { callbackAddress } = await openTestWindow();
  expect(callbackAddress(new URL(origin), "s")).toBe(address);
});
