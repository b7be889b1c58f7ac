import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { readOpenRouterConnection } from "./connection";
import startAiReadiness, { retryAiReadiness } from "./readiness";
import { aiReadiness } from "./readinessStatus";

vi.mock("./connection", () => ({
  readOpenRouterConnection: vi.fn(),
  settleOpenRouterConnection: async () => undefined,
}));

const ask = vi.fn<typeof fetch>();
const ready = vi.fn();
const page = Object.assign(new EventTarget(), { visibilityState: "visible" });
const device = { onLine: true };
let stop = () => {};
/** The user's own accounts. Null where their server can't be reached. */
let accounts: readonly object[] | null = [];

const readAccounts = async () => {
  if (!accounts) throw new TypeError("Failed to fetch");
  return Response.json({ protocolVersion: 1, ok: true, supported: true, accounts });
};
const gemini = (changes: object = {}) => ({
  id: "g",
  provider: "gemini",
  connected: true,
  canRead: true,
  allowApiUsage: true,
  models: [{ id: "lite" }],
  ...changes,
});

const account = () => Response.json({ data: { label: "mine", is_free_tier: true } });
const status = () => aiReadiness.getState().status;
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const happen = (name: string, target: EventTarget = window) => target.dispatchEvent(new Event(name));
const start = async () => {
  stop = startAiReadiness();
  await wait(0.1);
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", page);
  vi.stubGlobal("navigator", device);
  accounts = [];
  vi.stubGlobal("fetch", (address: string, options: RequestInit) =>
    address === "/api/user-ai" ? readAccounts() : ask(address, options),
  );
  page.visibilityState = "visible";
  device.onLine = true;
  for (const mock of [ask, ready]) mock.mockReset();
  ask.mockImplementation(async () => account());
  vi.mocked(readOpenRouterConnection).mockResolvedValue({ key: "key", connectedAt: "" });
  window.addEventListener("provendi-ai-ready", ready);
});
afterEach(() => {
  stop();
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

test("a connection that stands costs one request in five minutes, and says once that it is ready", async () => {
  await start();
  expect(status()).toBe("connected");
  await wait(299);
  expect(ask).toHaveBeenCalledTimes(1);
  await wait(2);
  expect(ask).toHaveBeenCalledTimes(2);
  expect(ready).toHaveBeenCalledTimes(1);
});

test("while it can't be checked, the tries grow rarer; then it is ready again", async () => {
  ask.mockRejectedValue(new TypeError("Failed to fetch"));
  await start();
  const waits: number[] = [];
  for (let seconds = 1; waits.length < 6; seconds += 1) {
    const before = ask.mock.calls.length;
    await wait(1);
    if (ask.mock.calls.length > before) waits.push(seconds);
  }
  expect(waits.map((at, index) => at - (waits[index - 1] ?? 0))).toEqual([15, 30, 60, 120, 300, 300]);
  expect([status(), ready.mock.calls.length]).toEqual(["unavailable", 0]);
  ask.mockImplementation(async () => account());
  retryAiReadiness();
  expect(status()).toBe("checking");
  await wait(0.1);
  expect([status(), ready.mock.calls.length]).toEqual(["connected", 1]);
});

test("an answer that never comes is given up after ten seconds", async () => {
  ask.mockImplementation(() => new Promise(() => {}));
  await start();
  await wait(9.9);
  expect(status()).toBe("checking");
  await wait(0.2);
  expect(status()).toBe("unavailable");
});

test("nothing is asked while the page is hidden or offline, and it goes on by itself", async () => {
  await start();
  page.visibilityState = "hidden";
  happen("visibilitychange", page);
  await wait(1000);
  expect(ask).toHaveBeenCalledTimes(1);
  page.visibilityState = "visible";
  happen("visibilitychange", page);
  await wait(0.1);
  expect(ask).toHaveBeenCalledTimes(2);

  device.onLine = false;
  happen("offline");
  expect(status()).toBe("offline");
  happen("focus");
  await wait(1000);
  expect(ask).toHaveBeenCalledTimes(2);
  device.onLine = true;
  happen("online");
  await wait(0.1);
  expect([status(), ready.mock.calls.length]).toEqual(["connected", 2]);
});

test("coming back to the window checks again, but not within fifteen seconds", async () => {
  await start();
  await wait(3);
  happen("focus");
  happen("pageshow");
  await wait(11.9);
  expect(ask).toHaveBeenCalledTimes(1);
  await wait(0.2);
  expect(ask).toHaveBeenCalledTimes(2);
});

test.each([
  ["a refused key", () => new Response("", { status: 401 }), "reconnect-required"],
  ["a strange answer", () => Response.json({ data: { label: "mine" } }), "unavailable"],
])("%s", async (_, answer, expected) => {
  ask.mockImplementation(async () => answer());
  await start();
  expect(status()).toBe(expected);
});

test("a change of the connection in any window is followed at once", async () => {
  await start();
  vi.mocked(readOpenRouterConnection).mockResolvedValue(null);
  const notice = Object.assign(new Event("storage"), { key: "provendi.openrouter.connection.state.v1" });
  window.dispatchEvent(notice);
  await wait(0.1);
  expect(status()).toBe("setup-required");
});

const limit = (seconds?: number) => {
  const retryAt = seconds && Date.now() + seconds * 1000;
  return gemini({ lastError: { kind: "limit", code: "quota", ...(retryAt && { retryAt }) } });
};
const refused = gemini({ canRead: false, lastError: { kind: "authentication", code: "code-refused" } });

test.each<[what: string, own: () => readonly object[] | null, expected: object, seconds: number]>([
  ["a Gemini account is enough", () => [gemini()], { status: "connected", gemini: "connected" }, 300],
  ["so is any other", () => [gemini({ provider: "chatgpt" })], { status: "connected", gemini: "setup-required" }, 300],
  ["a limit is waited for", () => [limit(40)], { status: "unavailable", gemini: "limited" }, 40],
  ["but for five minutes at most", () => [limit(600)], { status: "unavailable", gemini: "limited" }, 300],
  ["one without an end is looked at each minute", () => [limit()], { status: "unavailable", gemini: "limited" }, 60],
  ["a refused code needs its user", () => [refused], { status: "reconnect-required" }, Number.POSITIVE_INFINITY],
  ["without an answer, it is asked again soon", () => null, { status: "unavailable", gemini: "unavailable" }, 15],
])("without OpenRouter, %s", async (_, own, expected, seconds) => {
  vi.mocked(readOpenRouterConnection).mockResolvedValue(null);
  accounts = own();
  await start();
  expect(aiReadiness.getState()).toMatchObject({ ...expected, openrouter: "setup-required" });
  if (seconds === Number.POSITIVE_INFINITY) return expect(vi.getTimerCount()).toBe(0);
  accounts = [refused];
  await wait(seconds - 1);
  expect(aiReadiness.getState()).toMatchObject(expected);
  await wait(2);
  expect(status()).toBe("reconnect-required");
});

test("an account that reads doesn't wait for OpenRouter, which is asked again soon where it fails", async () => {
  accounts = [gemini()];
  ask.mockImplementation(() => new Promise(() => {}));
  await start();
  expect([status(), ready.mock.calls.length]).toEqual(["connected", 1]);
  await wait(10);
  expect(aiReadiness.getState()).toMatchObject({ status: "connected", openrouter: "unavailable" });
  await wait(15);
  expect([ask.mock.calls.length, ready.mock.calls.length]).toEqual([2, 1]);
});
