import { readPageDeclaration } from "../page/declaration";
import {
  ACTIVE_CACHES,
  APP_SHELL_PATH,
  ASSET_CACHE,
  ASSET_MANIFEST_PATH,
  CORE,
  isCacheable,
  readAssetList,
  SHELL_CACHE,
  WORKER_BUILD,
  writeAssetManifest,
} from "./caches";

const REQUIRED_ASSET_BATCH_SIZE = 6;

/** Stores the page with everything that it and its screens need, or nothing at all. */
export async function primeOfflineAppShell(): Promise<void> {
  const page = await fetchRequired(APP_SHELL_PATH);
  const { buildId, fileList } = readPageDeclaration(await page.clone().text());
  // After a release the browser also renews the worker of the build before, which goes on serving its own files.
  if (WORKER_BUILD && buildId !== WORKER_BUILD) throw new Error(`The server's page belongs to build ${buildId}.`);
  if (!fileList) throw new Error("The page names no list of its build's files.");

  const isRenewal = Boolean(await caches.match(ASSET_MANIFEST_PATH, { cacheName: ASSET_CACHE }));
  try {
    const assets = await readAssetList(await fetchRequired(fileList));
    if (assets.length === 0) throw new Error("The list of the build's files is empty.");
    await cacheRequiredAssets(CORE, SHELL_CACHE);
    await (await caches.open(SHELL_CACHE)).put(APP_SHELL_PATH, page);
    await cacheRequiredAssets(assets, ASSET_CACHE);
    await writeAssetManifest(assets);
  } catch (error) {
    // A running worker of the same build may be serving from these caches.
    if (!isRenewal) await Promise.all(ACTIVE_CACHES.map((name) => caches.delete(name)));
    throw error;
  }
}

async function cacheRequiredAssets(paths: readonly string[], cacheName: string): Promise<void> {
  const cache = await caches.open(cacheName);
  for (let start = 0; start < paths.length; start += REQUIRED_ASSET_BATCH_SIZE) {
    const batch = paths.slice(start, start + REQUIRED_ASSET_BATCH_SIZE);
    await Promise.all(batch.map(async (path) => cache.put(path, await fetchRequired(path))));
  }
}

async function fetchRequired(path: string): Promise<Response> {
  const response = await fetch(path, { cache: "reload" }).catch(() => undefined);
  if (!isCacheable(response)) throw new Error(`Required offline asset could not be cached: ${path}`);
  return response;
}
