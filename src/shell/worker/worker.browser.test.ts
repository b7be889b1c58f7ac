import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { STATIC_BUILD_PREFIX } from "../buildFolder";
import { answerRequest } from "./answers";
import { APP_SHELL_PATH, ASSET_CACHE, CORE, SHELL_CACHE, writeAssetManifest } from "./caches";

const network = vi.fn<typeof fetch>();

beforeEach(async () => {
  vi.stubGlobal("fetch", network);
  network.mockImplementation(async () => new Response("fresh"));
  await Promise.all((await caches.keys()).map((name) => caches.delete(name)));
  await caches.open(SHELL_CACHE);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

interface Asked {
  readonly navigates?: boolean;
  readonly method?: string;
}

function createRequest(path: string, { navigates, method }: Asked): Request {
  const request = new Request(path, { method });
  // Only the browser itself makes such requests.
  if (navigates) Object.defineProperty(request, "mode", { value: "navigate" });
  return request;
}

/** The worker's answer, once all that it does afterwards is done. */
async function ask(path: string, asked: Asked = {}): Promise<Response | undefined> {
  const request = createRequest(path, asked);
  const after: Promise<unknown>[] = [];
  const answer = await answerRequest({ request, respondWith() {}, waitUntil: (work) => after.push(work) });
  await Promise.all(after);
  return answer;
}

async function storedIn(cacheName: string): Promise<string[]> {
  return (await (await caches.open(cacheName)).keys()).map(({ url }) => url.slice(location.origin.length));
}

test("a full cache loses its oldest page, never what opens the app", async () => {
  const shell = await caches.open(SHELL_CACHE);
  for (const path of [...CORE, APP_SHELL_PATH]) await shell.put(path, new Response());
  const pages = Array.from({ length: 10 }, (_, index) => `/framework/?visit=${index}`);
  for (const path of pages) await ask(path, { navigates: true });
  // Seen again, the oldest page is the newest.
  await ask("/framework/?visit=1", { navigates: true });
  await ask("/framework/?visit=10", { navigates: true });
  const kept = await storedIn(SHELL_CACHE);
  expect(kept).toHaveLength(16);
  expect(kept).toEqual(expect.arrayContaining([...CORE, APP_SHELL_PATH, "/framework/?visit=1"]));
  expect(kept).not.toContain("/framework/?visit=2");
});

test("a build with more files than the limit keeps them all, and nothing else", async () => {
  const listed = Array.from({ length: 200 }, (_, index) => `${STATIC_BUILD_PREFIX}${index}.js`);
  const assets = await caches.open(ASSET_CACHE);
  await Promise.all(listed.map((path) => assets.put(path, new Response())));
  await writeAssetManifest(listed);
  expect(await (await ask(`${STATIC_BUILD_PREFIX}other.js`))?.text()).toBe("fresh");
  expect(await storedIn(ASSET_CACHE)).toHaveLength(201);
  expect(await storedIn(ASSET_CACHE)).not.toContain(`${STATIC_BUILD_PREFIX}other.js`);
});

test("a missing file of the build is answered in its own kind, and not stored", async () => {
  network.mockResolvedValueOnce(new Response("", { status: 404 })).mockRejectedValueOnce(new TypeError());
  for (const [file, type] of [
    ["gone.js", "text/javascript"],
    ["gone.css", "text/css"],
  ] as const) {
    const answer = await ask(STATIC_BUILD_PREFIX + file);
    expect(answer?.status).toBe(503);
    expect(answer?.headers.get("Content-Type")).toContain(type);
    expect(await answer?.text()).toContain("Provendi offline asset unavailable.");
  }
  expect(await storedIn(ASSET_CACHE)).toEqual([]);
});

test("what was shared without a network opens in the app", async () => {
  network.mockRejectedValue(new TypeError());
  const answer = await ask("/framework/share?url=https%3A%2F%2Fa.example%2F%3Fb&text=&title=Soup+%26+bread", {
    navigates: true,
  });
  expect(answer?.status).toBe(303);
  expect(answer?.headers.get("Location")).toBe(
    `${location.origin}/framework?sharedCapture=1&title=Soup+%26+bread&url=https%3A%2F%2Fa.example%2F%3Fb`,
  );
  network.mockResolvedValue(new Response("", { status: 500 }));
  expect((await ask("/framework/share", { navigates: true }))?.status).toBe(500);
});

test("pages open from the network first and from the app's own page last; a sign-in's page is kept nowhere", async () => {
  await (await caches.open(SHELL_CACHE)).put(APP_SHELL_PATH, new Response("app"));
  await ask("/privacy", { navigates: true });
  await ask("/openrouter/callback?code=once", { navigates: true });
  network.mockRejectedValue(new TypeError("no network"));
  expect(await (await ask("/privacy", { navigates: true }))?.text()).toBe("fresh");
  expect(await (await ask("/framework/?screen=shop", { navigates: true }))?.text()).toBe("app");
  for (const [path, status, text] of [
    ["/framework/?screen=shop", 500, "app"],
    ["/framework/", 404, "app"],
    ["/categories", 503, "app"],
    ["/categories", 404, "error"],
  ] as const) {
    network.mockResolvedValueOnce(new Response("error", { status }));
    expect(await (await ask(path, { navigates: true }))?.text(), `${path} ${status}`).toBe(text);
  }
  await expect(ask("/openrouter/callback?code=once", { navigates: true })).rejects.toThrow("no network");
});

test("a network that barely answers keeps the app from opening for three seconds at most", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  await (await caches.open(SHELL_CACHE)).put(APP_SHELL_PATH, new Response("app"));
  const arrivals: (() => void)[] = [];
  network.mockImplementation(() => new Promise((resolve) => arrivals.push(() => resolve(new Response("fresh")))));
  const open = (path: string) =>
    answerRequest({ request: createRequest(path, { navigates: true }), respondWith() {}, waitUntil() {} });
  const [app, nextBuild, policy] = ["/framework/?screen=shop", "/framework/?appBuild=next", "/privacy"].map(open);
  vi.advanceTimersByTime(3000);
  expect(await (await app)?.text()).toBe("app");
  for (const arrive of arrivals) arrive();
  expect(await (await nextBuild)?.text()).toBe("fresh");
  expect(await (await policy)?.text()).toBe("fresh");
});

test("endpoints, other sites and whatever changes something reach the network alone", async () => {
  for (const path of ["/api/app-version", "/manifest.webmanifest", "https://example.org/build/static/a.js"]) {
    expect(await ask(path), path).toBeUndefined();
  }
  expect(await ask(APP_SHELL_PATH, { method: "POST", navigates: true })).toBeUndefined();
});
