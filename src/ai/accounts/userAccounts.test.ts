import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installDeviceStore } from "../../testing/deviceStore";
import type { UserAiAccount } from "./accountStatus";
import { canReadWithUserAiAccounts } from "./accountTimes";
import { readChatgptPhotoAccountId, saveChatgptPhotoAccountId } from "./chatgptPhotoAccount";
import {
  connectUserAiApi,
  disconnectUserAiAccount,
  readUserAiAccounts,
  USER_AI_ACCOUNTS_CHANGED_EVENT,
} from "./userAccounts";

const GEMINI = {
  id: "g",
  provider: "gemini",
  connected: true,
  canRead: true,
  models: [{ id: "lite" }, { label: "?" }],
};
const answer = vi.fn<(body?: string) => Response>();
const changed = vi.fn();

const status = (changes: object) =>
  Response.json({ protocolVersion: 1, ok: true, supported: true, accounts: [GEMINI], ...changes });

beforeEach(() => {
  installDeviceStore();
  answer.mockReset();
  changed.mockReset();
  const page = new EventTarget();
  page.addEventListener(USER_AI_ACCOUNTS_CHANGED_EVENT, changed);
  vi.stubGlobal("window", page);
  vi.stubGlobal("fetch", async (_: string, { body }: RequestInit) => answer(body as string | undefined));
});
afterEach(() => vi.unstubAllGlobals());

test.each<[what: string, response: () => Response, expected: object]>([
  ["a server without accounts", () => new Response("Not found", { status: 404 }), { supported: false, accounts: [] }],
  ["an entry without an id among the models", () => status({}), { accounts: [{ id: "g", models: [{ id: "lite" }] }] }],
  ["kinds of photos that nobody knows", () => status({ photoKinds: ["receipt", "x"] }), { photoKinds: ["receipt"] }],
  ["a sign-in that makes no sense", () => status({ authorization: { id: "a" } }), { supported: true }],
])("%s is no failure", async (_, response, expected) => {
  answer.mockImplementation(response);
  expect(await readUserAiAccounts()).toMatchObject(expected);
});

test.each<[what: string, response: () => Response, code: string]>([
  ["a page in place of an answer", () => new Response("<p>", { status: 502 }), "invalid-response"],
  ["two accounts with one id", () => status({ accounts: [GEMINI, GEMINI] }), "invalid-response"],
  [
    "an account that doesn't say whether it reads",
    () => status({ accounts: [{ ...GEMINI, canRead: 1 }] }),
    "invalid-response",
  ],
  ["another version", () => status({ protocolVersion: 2 }), "invalid-response"],
  ["a refusal", () => status({ ok: false, error: { kind: "limit", code: "quota" } }), "quota"],
])("%s is one", async (_, response, code) => {
  answer.mockImplementation(response);
  await expect(readUserAiAccounts()).rejects.toMatchObject({ name: "UserAiError", code });
});

test("a key leaves once, and only as it was pasted", async () => {
  for (const key of ["  ", `${"k".repeat(4096)} `]) {
    await expect(connectUserAiApi("gemini", key)).rejects.toMatchObject({ code: "key-required" });
  }
  expect(answer).not.toHaveBeenCalled();
  answer.mockImplementation(() => status({}));
  await connectUserAiApi("gemini", " secret ");
  const bodies = answer.mock.calls.map(([body]) => body && JSON.parse(body));
  expect(bodies).toEqual([
    { action: "connect-api", provider: "gemini", key: "secret", allowApiUsage: true },
    undefined,
  ]);
  expect(changed).toHaveBeenCalledTimes(1);
});

test("the chosen photo account goes with its connection, not with another", async () => {
  saveChatgptPhotoAccountId("mine");
  answer.mockImplementation(() => status({ revocationConfirmed: false }));
  await disconnectUserAiAccount("other");
  expect(readChatgptPhotoAccountId()).toBe("mine");
  const { message } = await disconnectUserAiAccount("mine");
  expect(message).toContain("could not confirm remote sign-out");
  expect(readChatgptPhotoAccountId()).toBeUndefined();
});

test("a limit blocks its account until its time has passed, and one without a time for good", () => {
  const lastError = { kind: "limit", code: "quota", message: "Limited." } as const;
  const can = (changes: Partial<UserAiAccount>) => {
    const account = { ...GEMINI, label: "", mode: "", allowApiUsage: true, models: [], ...changes } as UserAiAccount;
    return canReadWithUserAiAccounts({ supported: true, accounts: [account] }, 1000);
  };
  expect([can({}), can({ allowApiUsage: false }), can({ allowApiUsage: false, provider: "chatgpt" })]).toEqual([
    true,
    false,
    true,
  ]);
  expect([can({ lastError }), can({ lastError, retryAt: 1001 }), can({ lastError, retryAt: 1000 })]).toEqual([
    false,
    false,
    true,
  ]);
});
