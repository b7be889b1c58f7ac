import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installDeviceStore } from "../../testing/deviceStore";
import { type RecipeTranscriptionOptions, transcribeRecipeWithUserAccounts } from "./readRecipePhotos";

const PHOTO = "data:image/jpeg;base64,AAAA";
const LITE = "gemini-3.5-flash-lite";
const NEXT = "gemini-3.1-flash-lite";

type Body = Readonly<Record<string, unknown>>;
const readBody = async (body: unknown): Promise<Body> =>
  JSON.parse(body instanceof Blob ? await body.text() : `${body}`);

/** What the accounts answer, one after the other: a text, or the error. */
let answers: (string | Body)[] = [];
let accounts: Body[] = [];
let asked: Body[] = [];

const account = (provider: string, changes: Body = {}) => ({
  id: `${provider}-1`,
  provider,
  connected: true,
  canRead: true,
  allowApiUsage: true,
  models: [],
  ...changes,
});
const models = (...ids: string[]) => ({ models: ids.map((id) => ({ id })) });

beforeEach(() => {
  installDeviceStore();
  answers = [];
  accounts = [account("gemini")];
  asked = [];
  vi.stubGlobal("fetch", async (_: string, { body }: RequestInit) => {
    if (!body) return Response.json({ protocolVersion: 1, ok: true, supported: true, accounts });
    const sent = await readBody(body);
    asked.push(sent);
    const answer = answers.shift() ?? "";
    if (typeof answer !== "string") return Response.json({ protocolVersion: 1, ok: false, error: answer });
    const { requestId, accountId, modelId = "chosen" } = sent;
    const provider = accounts.find(({ id }) => id === accountId)?.provider;
    return Response.json({ protocolVersion: 1, ok: true, requestId, accountId, provider, modelId, text: answer });
  });
});
afterEach(() => vi.unstubAllGlobals());

const read = (options?: RecipeTranscriptionOptions) => transcribeRecipeWithUserAccounts([PHOTO], options);
const failureOf = (reading: Promise<unknown>) =>
  reading.then(
    () => expect.unreachable(),
    (error) => error,
  );

const busy = { kind: "unavailable", code: "provider-busy", message: "Busy.", httpStatus: 503 };

test.each<[what: string, offered: string[], answers: (string | Body)[], asked: (string | undefined)[]]>([
  ["the newest model reads", [NEXT, LITE], ["Soup"], [LITE]],
  ["a busy one has a second behind it", [LITE, NEXT], [busy, "Soup"], [LITE, NEXT]],
  ["but not where Google names a time", [LITE, NEXT], [{ ...busy, retryAt: Date.now() + 60_000 }], [LITE]],
  ["nor where the reading took too long", [LITE, NEXT], [{ ...busy, code: "reading_timeout" }], [LITE]],
  ["nor where it isn't busy", [LITE, NEXT], [{ ...busy, httpStatus: 500 }], [LITE]],
  ["an older one has none", [NEXT, "gemini-flash-latest"], [busy], [NEXT]],
  ["without any of these, the server chooses", ["gemini-9-pro"], ["Soup"], [undefined]],
])("%s", async (_, offered, outcomes, expected) => {
  accounts = [account("gemini", models(...offered))];
  answers = [...outcomes];
  await read().catch(() => undefined);
  expect(asked.map(({ modelId }) => modelId)).toEqual(expected);
});

test("accounts are asked in their order, the preferred one first, until one has read", async () => {
  accounts = [account("claude"), account("gemini"), account("chatgpt", { allowApiUsage: false })];
  answers = [busy, busy, " Soup\n"];
  expect(await read()).toMatchObject({ provider: "claude", text: " Soup\n" });
  expect(asked.map(({ accountId }) => accountId)).toEqual(["chatgpt-1", "gemini-1", "claude-1"]);
  asked = [];
  answers = ["Soup"];
  expect(await read({ preferredAccountId: "claude-1" })).toMatchObject({ provider: "claude" });
  accounts = [account("gemini", { allowApiUsage: false })];
  expect(await failureOf(read())).toMatchObject({ code: "account-setup-required" });
  expect(asked).toHaveLength(1);
});

test("an account's own sentence is told, and each behind its name where several have failed", async () => {
  const empty = { ...busy, message: "Gemini found no text in these photos. Your photos are saved." };
  answers = [empty];
  expect((await failureOf(read())).message).toBe(empty.message);
  accounts = [account("gemini"), account("claude")];
  answers = [empty, busy];
  expect((await failureOf(read())).message).toBe(
    "Gemini: Gemini found no text in these photos. Claude: Busy. Your recipe photos are saved.",
  );
});

test("limits of all accounts are one limit, which ends when the first of them does", async () => {
  const soon = Date.now() + 60_000;
  const limit = { kind: "limit", code: "quota", message: "Limited." };
  accounts = [account("gemini", { retryAt: soon, lastError: limit }), account("claude")];
  answers = [{ ...limit, retryAt: soon + 60_000 }];
  expect(await failureOf(read())).toMatchObject({
    kind: "limit",
    code: "all-accounts-limited",
    retryAt: soon,
    failures: [{ provider: "gemini" }, { provider: "claude" }],
  });
  answers = [limit];
  expect((await failureOf(read())).retryAt).toBeUndefined();
});

test("photos that no account takes are sent to none", async () => {
  const refused = [[], Array(9).fill(PHOTO), ["data:image/heic;base64,AAAA"], ['data:image/png;base64,AA"A']];
  for (const photos of refused) {
    expect(await failureOf(transcribeRecipeWithUserAccounts(photos))).toMatchObject({ code: "invalid-images" });
  }
  answers = [{ kind: "invalid-input", code: "too-many", message: "Too many." }, "Soup"];
  accounts = [account("gemini"), account("claude")];
  expect(await failureOf(read())).toMatchObject({ code: "too-many" });
  expect(asked).toHaveLength(1);
});

test("whoever stops waiting stops the provider, too", async () => {
  const stopping = new AbortController();
  const answer = globalThis.fetch;
  vi.stubGlobal("fetch", async (address: string, options: RequestInit) => {
    const response = await answer(address, options);
    if (options.body instanceof Blob) stopping.abort();
    return response;
  });
  answers = ["Soup"];
  expect(await failureOf(read({ signal: stopping.signal }))).toMatchObject({ kind: "cancelled" });
  const [reading, stop] = asked;
  expect(stop).toEqual({ action: "cancel-request", requestId: reading?.requestId });
});
