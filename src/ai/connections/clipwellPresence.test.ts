import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type ClipwellPresence, checkClipwellPresence } from "./clipwellPresence";

const DESKTOP = "Mozilla/5.0 (X11; Linux x86_64) Chrome/140.0.0.0 Safari/537.36";
const ORIGIN = "http://provendi.localhost";
let shown: ClipwellPresence;
let pings: { requestId: string }[] = [];
let stop = () => {};

function check(userAgent = DESKTOP): void {
  vi.stubGlobal("navigator", { userAgent });
  stop = checkClipwellPresence((presence) => {
    shown = presence;
  });
}

/** What the page hears: by default, the extension's answer. */
function hear(changes: object = {}, origin = ORIGIN): void {
  const { requestId } = pings.at(-1)!;
  const data = {
    source: "provendi-clipwell",
    type: "PROVENDI_CLIPWELL_READY",
    requestId,
    version: " 2.1 ",
    ...changes,
  };
  window.dispatchEvent(Object.assign(new Event("message"), { source: window, origin, data }));
}

beforeEach(() => {
  vi.useFakeTimers();
  pings = [];
  const postMessage = (message: { requestId: string }) => pings.push(message);
  vi.stubGlobal("window", Object.assign(new EventTarget(), { postMessage }));
  vi.stubGlobal("document", new EventTarget());
  vi.stubGlobal("location", { origin: ORIGIN });
});
afterEach(() => {
  stop();
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("only the extension's own answer counts, also one that comes late", () => {
  check();
  hear({ requestId: "other" });
  hear({ version: " " });
  hear({}, "https://elsewhere.example");
  expect(shown.badge).toBe("Checking");
  vi.advanceTimersByTime(3000);
  expect(shown.badge).toBe("Not confirmed");
  const asked = pings.length;
  vi.advanceTimersByTime(60_000);
  window.dispatchEvent(new Event("focus"));
  expect(pings.length).toBe(asked + 1);
  hear();
  expect(shown).toMatchObject({ badge: "Installed", version: "2.1" });
});

test.each([
  ["Mozilla/5.0 (Linux; Android 15) Chrome/140.0.0.0 Mobile", "Not used here"],
  ["Mozilla/5.0 (X11; Linux x86_64) Firefox/140.0", "Not used here"],
  [`${DESKTOP} ProvendiWindows/3`, "Use in browser"],
])("%s has no extension to ask", (agent, badge) => {
  check(agent);
  expect([shown.badge, pings]).toEqual([badge, []]);
});
