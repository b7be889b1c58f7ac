import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installDeviceStore } from "../../testing/deviceStore";
import { noteSavedAccounts } from "../accounts/savedAccounts";
import eraseAccounts from "./eraseAccounts";

/** What each address answers. Without one, the server can't be reached. */
let answers: Readonly<Record<string, () => Response>> = {};

beforeEach(() => {
  installDeviceStore();
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("fetch", async (address: string) => {
    const answer = answers[address];
    if (!answer) throw new TypeError("Failed to fetch");
    return answer();
  });
});
afterEach(() => vi.unstubAllGlobals());

const erase = () => eraseAccounts.run([]);
const missing = () => new Response("Not found", { status: 404 });

test("without its server, a device with accounts is erased only if its user accepts that they stay", async () => {
  answers = {};
  expect([await eraseAccounts.findWarning?.(), await erase()]).toEqual([undefined, undefined]);
  await noteSavedAccounts(true);
  await expect(erase()).rejects.toThrow("it could not be reached");
  const warning = await eraseAccounts.findWarning?.();
  expect(await eraseAccounts.run([warning!])).toEqual({ notice: expect.stringContaining("Clear this site's data") });
});

test("what remains at a provider is told", async () => {
  const gone = { protocolVersion: 1, ok: true, supported: true, accounts: [], revocationConfirmed: false };
  answers = {
    "/api/user-ai": () => Response.json({ ...gone, message: "The code stays valid." }),
    "/api/user-ai/poe-reader": missing,
    "/api/user-ai/drive-reader": missing,
  };
  expect(await erase()).toEqual({ notice: "The code stays valid." });
});

test.each([
  [
    { requiresUnverifiedCleanupConfirmation: true },
    "unavailable",
    expect.objectContaining({ agreement: expect.any(String) }),
  ],
  [{}, "ready", undefined],
])("Google's reader may ask for more than the erase itself: %o", async (changes, state, warning) => {
  const status = { protocolVersion: 1, ok: true, supported: true, connection: { state }, ...changes };
  answers = { "/api/user-ai/drive-reader": () => Response.json(status) };
  expect(await eraseAccounts.findWarning?.()).toEqual(warning);
});
