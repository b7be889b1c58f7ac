/*
 * Tests the AI accounts from the outside: requests go into the whole app server, which in turn
 * asks the played Gemini over real HTTP. The app and Gemini are shared by all tests and set back
 * before each, while accounts lie in the cookies of a browser made by `openBrowser`. `connect`
 * goes one step further and gives a browser that has an account already, with a `read` that sends
 * one photo.
 */
import { mkdtempSync, readdirSync, statSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { FastifyInstance } from "fastify";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { createAppServer } from "../../app";
import { GEMINI_CODE, type GeminiOutcome, startGemini } from "./testing";

const PHOTO = "data:image/jpeg;base64,AAAA";
const folder = mkdtempSync(join(tmpdir(), "provendi-accounts-"));
let gemini: Awaited<ReturnType<typeof startGemini>>;
let app: FastifyInstance;
/** How far the server's clock is ahead. */
let ahead = 0;

/**
 * Also serves as a restart: the folder stays the same, so what the server wrote there is found
 * again, while its memory starts empty.
 */
const start = async () => {
  // Reads `ahead` at each call, so a test can move the clock of a server that is already running.
  const now = () => Date.now() + ahead;
  app = await createAppServer({ folder, dataFolder: join(folder, "data"), geminiAddress: gemini.address, now });
};
beforeAll(async () => {
  gemini = await startGemini();
  await start();
});
afterAll(() => Promise.all([app.close(), gemini.close()]));
beforeEach(() => {
  ahead = 0;
  gemini.keys = new Set([GEMINI_CODE]);
  gemini.models = ["gemini-3.5-flash-lite", "gemini-3.1-flash-lite"];
  gemini.answer = () => "Soup";
});

/** A browser with its cookies. */
function openBrowser() {
  const cookies = new Map<string, string>();
  return {
    cookies,
    // Headers that are handed in replace the marker instead of joining it, so `{}` sends a request
    // without one.
    async ask(body?: object, headers: Record<string, string> = { "x-provendi-user-ai": "1" }) {
      const cookie = [...cookies].map((pair) => pair.join("=")).join("; ");
      const response = await app.inject({
        method: body ? "POST" : "GET",
        url: "/api/user-ai",
        headers: { host: "localhost", ...(cookie && { cookie }), ...headers },
        ...(body && { payload: body }),
      });
      // As in a browser, a lifetime of zero takes the cookie away. Without this, a disconnected
      // account would still be sent along.
      for (const { name, value, maxAge } of response.cookies) {
        if (maxAge) cookies.set(name, value);
        else cookies.delete(name);
      }
      return { ...response.json(), set: response.headers["set-cookie"], raw: response.body };
    },
  };
}

async function connect(key = GEMINI_CODE) {
  const browser = openBrowser();
  const connected = await browser.ask({ action: "connect-api", provider: "gemini", key, allowApiUsage: true });
  const status = await browser.ask();
  const accountId = status.accounts[0]?.id;
  // Gives each reading an id of its own, unless `changes` brings another.
  let requests = 0;
  const read = (changes: object = {}) => {
    requests += 1;
    return browser.ask({ action: "transcribe", accountId, requestId: `r${requests}`, images: [PHOTO], ...changes });
  };
  return { ...browser, connected, status, accountId, read };
}

test("a code is known after a restart, to its own browser only, and lies nowhere in the clear", async () => {
  const { ask, connected, status, cookies } = await connect();
  expect(status.accounts).toMatchObject([{ provider: "gemini", connected: true, canRead: true, allowApiUsage: true }]);
  // Looks through the answers and the cookies, as these are what a page or a browser's store would
  // show.
  expect([connected, status, ...cookies.values()].map((seen) => JSON.stringify(seen)).join()).not.toContain(
    GEMINI_CODE,
  );
  for (const cookie of [connected.set].flat()) {
    expect(cookie).toMatch(/; Path=\/api\/user-ai; .*HttpOnly; SameSite=Strict$/);
  }
  await app.close();
  await start();
  // The cookie opens only with the secret that sealed it, so this also shows that the new server
  // took up the old secret.
  expect((await ask()).accounts).toEqual(status.accounts);
  expect((await openBrowser().ask()).accounts).toEqual([]);
  const [secret] = readdirSync(join(folder, "data"));
  // The lowest nine bits are the permissions: its owner may read and write the file, and nobody
  // else may do either.
  expect(statSync(join(folder, "data", secret!)).mode & 0o777).toBe(0o600);
});

test("a code as long as codes may be is kept, too, and goes as a whole", async () => {
  // Three characters and 4093 make 4096, the most that the route's pattern lets through.
  const long = `AQ.${"x".repeat(4093)}`;
  gemini.keys.add(long);
  const { cookies, accountId, ask, read } = await connect(long);
  // Sealing makes the code longer than one cookie's share, so it is spread over several. Each has
  // to stay below what browsers take, with its name.
  expect(Math.max(...[...cookies].map((pair) => pair.join("=").length))).toBeLessThan(4000);
  expect(await read()).toMatchObject({ ok: true, text: "Soup" });
  const { message } = await ask({ action: "disconnect", accountId });
  expect(message).toContain("stays valid at Google");
  // A part left behind would show here as a cookie that is still held.
  expect([cookies.size, (await ask()).accounts]).toEqual([0, []]);
});

test.each<[what: string, body: object, kind: string]>([
  ["a code that Google doesn't know", { key: `${GEMINI_CODE}x` }, "authentication"],
  ["a code that would break a header", { key: "a\nb" }, "invalid-input"],
  ["no consent", { allowApiUsage: false }, "invalid-input"],
  ["another provider", { provider: "claude" }, "unsupported"],
])("%s connects nothing", async (_, changes, kind) => {
  const { ask, cookies } = openBrowser();
  const body = { action: "connect-api", provider: "gemini", key: GEMINI_CODE, allowApiUsage: true, ...changes };
  const { error, raw } = await ask(body);
  // The cookies count as well: a refused code must not leave half an account in the browser.
  expect([error.kind, cookies.size]).toEqual([kind, 0]);
  expect(raw).not.toContain(GEMINI_CODE);
});

test("behind HTTPS, the code never leaves it", async () => {
  const { ask } = openBrowser();
  // The forwarded header tells the app that the browser came by HTTPS, though the request itself
  // is injected without it.
  const secure = { "x-provendi-user-ai": "1", "x-forwarded-proto": "https" };
  const body = { action: "connect-api", provider: "gemini", key: GEMINI_CODE, allowApiUsage: true };
  for (const cookie of [(await ask(body, secure)).set].flat()) expect(cookie).toMatch(/; Secure$/);
});

test("other pages than our own get nothing", async () => {
  const { ask, accountId } = await connect();
  expect((await ask(undefined, {})).ok).toBe(false);
  expect((await ask({ action: "disconnect", accountId }, {})).ok).toBe(false);
  // The refused disconnect has changed nothing: with the marker, the account is still there.
  expect((await ask()).accounts).toHaveLength(1);
});

test("the photos go to the model that was asked for, and to one that reads where Google has others by now", async () => {
  const { read } = await connect();
  expect(await read({ modelId: "gemini-3.1-flash-lite" })).toMatchObject({ modelId: "gemini-3.1-flash-lite" });
  expect(gemini.readings.at(-1)).toMatchObject({ photos: [PHOTO], prompt: expect.stringContaining("printed recipe") });
  // The 60 embedding models fill the first page of 50, so the readers come on the second. The
  // image model has the highest number but doesn't read, and the pro model isn't a quick one,
  // which leaves 4.5 before 4.
  gemini.models = [
    ...Array.from({ length: 60 }, (_, index) => `text-embedding-${index}`),
    "gemini-5-flash-image",
    "gemini-4-pro",
    "gemini-4.5-flash",
    "gemini-4-flash",
  ];
  // A new account is needed, because the models are listed on connecting and the first browser
  // still holds the earlier list.
  const later = await connect();
  expect(await later.read()).toMatchObject({ modelId: "gemini-4.5-flash", text: "Soup" });
});

const retryInfo = [{ "@type": "type.googleapis.com/google.rpc.RetryInfo", retryDelay: "34.2s" }];

// `isKept` says whether the failure is still told when the page asks for the account again, which
// holds for limits and billing but not for what befell a single reading.
test.each<[what: string, outcome: GeminiOutcome, error: object, isKept: boolean]>([
  ["a limit", { refusal: 429, details: retryInfo }, { kind: "limit", retryAt: expect.any(Number) }, true],
  ["a busy model", { refusal: 503 }, { kind: "unavailable", httpStatus: 503 }, false],
  ["a model that is gone", { refusal: 404 }, { kind: "unavailable", httpStatus: 404 }, false],
  ["a country without an allowance", { refusal: 400, status: "FAILED_PRECONDITION" }, { kind: "billing" }, true],
  ["half a recipe", { text: "Soup", finishReason: "MAX_TOKENS" }, { code: "answer-cut-off" }, false],
  ["a recipe that is withheld", { finishReason: "RECITATION" }, { code: "answer-withheld" }, false],
])("%s is told as such, and kept where it lasts", async (_, outcome, error, isKept) => {
  const { ask, read } = await connect();
  gemini.answer = () => outcome;
  const refused = await read();
  expect(refused.error).toMatchObject({ provider: "gemini", ...error });
  expect(refused.raw).not.toContain(GEMINI_CODE);
  const kept = async () => (await ask()).accounts[0].lastError;
  // The kept error has been through the cookie and must come out the same as it was first told.
  expect(await kept()).toEqual(isKept ? refused.error : undefined);
  gemini.answer = () => "Soup";
  // A noted failure doesn't bar the next reading, and one that succeeds wipes it out.
  await read();
  expect(await kept()).toBeUndefined();
});

test("a limit whose end Google doesn't name is over after a while", async () => {
  const { ask, read } = await connect();
  gemini.answer = () => ({ refusal: 429 });
  await read();
  expect((await ask()).accounts[0].lastError).toMatchObject({ kind: "limit" });
  // One minute more than the ten for which a limit without a time is kept.
  ahead = 11 * 60_000;
  expect((await ask()).accounts[0].lastError).toBeUndefined();
});

test("a reading ends at Google when it is cancelled, and when its account is taken away", async () => {
  for (const action of ["cancel-request", "disconnect"]) {
    const { ask, read, accountId, cookies } = await connect();
    // This promise never ends, so the reading stays open until the app hangs up.
    gemini.answer = () => ({ after: new Promise(() => {}) });
    const reading = read({ requestId: "mine" });
    // The reading must have reached Gemini first, or there would be nothing to cancel.
    await expect.poll(() => gemini.open).toBe(1);
    // The same request id from a browser without the account ends nothing.
    await openBrowser().ask({ action: "cancel-request", requestId: "mine" });
    expect(gemini.open).toBe(1);
    await ask({ action, accountId, requestId: "mine" });
    expect((await reading).error).toMatchObject({ kind: "cancelled" });
    await expect.poll(() => gemini.open).toBe(0);
    expect(cookies.size > 0).toBe(action === "cancel-request");
  }
});

test("eight photos at the limit pass, while every other route keeps its own", async () => {
  const { read } = await connect();
  // The start `data:image/jpeg;base64,` has 23 characters. With it, each photo has 3,145,728, and
  // eight come to 25,165,824.
  const images = Array(8).fill(`data:image/jpeg;base64,${"A".repeat(25_165_824 / 8 - 23)}`);
  expect(await read({ images })).toMatchObject({ text: "Soup" });
  const other = { method: "POST" as const, url: "/api/import/recipe-page", headers: { host: "localhost" } };
  // Two million characters are few beside the photos, yet too many here: the larger limit belongs
  // to the accounts' route alone.
  expect((await app.inject({ ...other, payload: { sourceUrl: "x".repeat(2_000_000) } })).json().error).toMatch(/up to/);
});
