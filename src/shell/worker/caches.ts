import { isRecord, parseJson } from "../../base/guards";

/** The build that this worker serves. One registered without a build takes any page. */
export const WORKER_BUILD = new URLSearchParams(location.search).get("v") || null;

const CACHE_VERSION = WORKER_BUILD ?? "dev";
export const SHELL_CACHE = `provendi-ai-shell-${CACHE_VERSION}`;
export const ASSET_CACHE = `provendi-ai-assets-${CACHE_VERSION}`;
export const MEDIA_CACHE = `provendi-ai-media-${CACHE_VERSION}`;
export const ACTIVE_CACHES: readonly string[] = [SHELL_CACHE, ASSET_CACHE, MEDIA_CACHE];

export const APP_SHELL_PATH = "/framework";
/** The list of the build's files, written when all of them are stored. */
export const ASSET_MANIFEST_PATH = "/__provendi/offline-build-assets-v1.json";
export const CORE = [
  "/manifest.webmanifest",
  "/icons/icon.svg",
  "/icons/provendi-chef-hat-192.png",
  "/icons/provendi-chef-hat-512.png",
  "/icons/provendi-chef-hat-maskable-512.png",
  "/icons/provendi-chef-hat-apple-180.png",
];

const MAX_ENTRIES = new Map([
  [SHELL_CACHE, 16],
  [ASSET_CACHE, 192],
]);
const MAX_MEDIA_CACHE_ENTRIES = 96;

export function isCacheable(response: Response | undefined): response is Response {
  return response?.ok === true && response.type !== "opaque";
}

/** Caches of other builds, also of those that went by the application's earlier name. */
export async function deleteOtherCaches(): Promise<void> {
  const names = await caches.keys();
  const others = names.filter((name) => /^(provendi-|mirevo)/.test(name) && !ACTIVE_CACHES.includes(name));
  await Promise.allSettled(others.map((name) => caches.delete(name)));
}

export async function writeAssetManifest(assets: readonly string[]): Promise<void> {
  const cache = await caches.open(ASSET_CACHE);
  const list = JSON.stringify({ version: 1, assets: [...new Set(assets)].sort() });
  await cache.put(ASSET_MANIFEST_PATH, new Response(list, { headers: { "Content-Type": "application/json" } }));
  requiredAssetPaths = undefined;
}

/** Stores of one cache go one after the other, so that its limit holds. */
const runtimeCacheUpdateQueues = new Map<string, Promise<void>>();

/** Keeps a copy for later, when the page already has its answer: a failure here is nobody's concern. */
export async function queueCacheResponseBestEffort(
  request: Request,
  response: Response,
  cacheName: string,
): Promise<void> {
  const previous = runtimeCacheUpdateQueues.get(cacheName);
  const store = Promise.resolve(previous).then(() => cacheResponse(request, response, cacheName).catch(() => {}));
  runtimeCacheUpdateQueues.set(cacheName, store);
  await store;
  if (runtimeCacheUpdateQueues.get(cacheName) === store) runtimeCacheUpdateQueues.delete(cacheName);
}

async function cacheResponse(request: Request, response: Response, cacheName: string): Promise<void> {
  // A worker that was taken away, or replaced, may still be answering: it must not bring its caches back.
  if (!(await caches.has(SHELL_CACHE))) return;
  const cache = await caches.open(cacheName);
  const limit = MAX_ENTRIES.get(cacheName) ?? MAX_MEDIA_CACHE_ENTRIES;
  const kept = await protectedCachePaths(cacheName);
  // Room first: a full device may refuse the store.
  if (!(await cache.match(request))) await trimOpenedCache(cache, limit - 1, kept);
  await cache.put(request, response);
  await trimOpenedCache(cache, limit, kept);
}

/** Deletes the oldest entries beyond the limit, except those that the app needs to open. */
async function trimOpenedCache(cache: Cache, requested: number, kept: ReadonlySet<string>): Promise<void> {
  const limit = Math.max(requested, kept.size);
  const entries = await cache.keys();
  let count = entries.length;
  for (const entry of entries) {
    if (count <= limit) return;
    const { pathname, search } = new URL(entry.url);
    if (!kept.has(pathname + search) && (await cache.delete(entry))) count -= 1;
  }
}

async function protectedCachePaths(cacheName: string): Promise<ReadonlySet<string>> {
  if (cacheName === SHELL_CACHE) return new Set([APP_SHELL_PATH, ...CORE]);
  if (cacheName !== ASSET_CACHE) return new Set();
  requiredAssetPaths ??= readRequiredAssetPaths();
  return requiredAssetPaths;
}

let requiredAssetPaths: Promise<ReadonlySet<string>> | undefined;

async function readRequiredAssetPaths(): Promise<ReadonlySet<string>> {
  const list = await caches.match(ASSET_MANIFEST_PATH, { cacheName: ASSET_CACHE }).catch(() => undefined);
  return new Set([ASSET_MANIFEST_PATH, ...(list ? await readAssetList(list) : [])]);
}

/** The paths that a list of the build's files names; none where it can't be read. */
export async function readAssetList(list: Response): Promise<string[]> {
  const value = parseJson(await list.text());
  return isRecord(value) && Array.isArray(value.assets) ? value.assets.map(String) : [];
}
