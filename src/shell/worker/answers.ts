import { BUILD_FOLDER, STATIC_BUILD_PREFIX } from "../buildFolder";
import { readPageDeclaration } from "../page/declaration";
import {
  APP_SHELL_PATH,
  ASSET_CACHE,
  isCacheable,
  MEDIA_CACHE,
  queueCacheResponseBestEffort,
  SHELL_CACHE,
  WORKER_BUILD,
} from "./caches";
import type { RequestEvent } from "./scope";
import { offlineShareDestination } from "./shareDestination";

const PICTURE_FOLDERS = ["/ingredient-images-mobile/", "/ingredient-thumbnails-small/"];
/** A network that barely answers must not keep the app from opening. */
const LONGEST_WAIT_MS = 3000;
const UNAVAILABLE = "Provendi offline asset unavailable.";

/** The answer to one of the page's requests, or nothing where the network alone decides. */
export function answerRequest(event: RequestEvent): Promise<Response> | undefined {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== "GET" || origin !== location.origin) return undefined;
  if (request.mode === "navigate") return answerNavigation(event, pathname);
  if (pathname.startsWith(STATIC_BUILD_PREFIX)) {
    return orUnavailable(request, cacheFirst(event, ASSET_CACHE, { cache: "reload" }));
  }
  if (pathname.startsWith(BUILD_FOLDER)) return orUnavailable(request, networkFirst(event, ASSET_CACHE));
  if (PICTURE_FOLDERS.some((folder) => pathname.startsWith(folder))) return cacheFirst(event, MEDIA_CACHE);
  return undefined;
}

async function answerNavigation(event: RequestEvent, pathname: string): Promise<Response> {
  const { request } = event;
  // A sign-in comes back to this page with a code in its address that serves once and is kept nowhere.
  if (pathname === "/openrouter/callback") return fetch(request, { cache: "no-store" });
  if (pathname === "/framework/share") {
    return fetch(request).catch(() => Response.redirect(offlineShareDestination(request.url), 303));
  }
  const fromNetwork = networkFirst(event, SHELL_CACHE);
  const isOwn = opensThisBuild(request.url);
  try {
    const answer = await (isOwn ? Promise.race([fromNetwork, failLate()]) : fromNetwork);
    // While the server is being mended or moved, it may say anything of the app's own page, even that there is none.
    if (answer.status < (isOwn ? 400 : 500)) return answer;
  } catch {
    // The app's own page opens without it.
  }
  return (await findStored(APP_SHELL_PATH)) ?? (await findStored("/")) ?? fromNetwork;
}

/** Whoever asked for another build waits for it. */
function opensThisBuild(address: string): boolean {
  const { pathname, searchParams } = new URL(address);
  return /^\/framework\/?$/.test(pathname) && [null, WORKER_BUILD].includes(searchParams.get("appBuild"));
}

function failLate(): Promise<never> {
  return new Promise((_, reject) => setTimeout(reject, LONGEST_WAIT_MS));
}

async function networkFirst(event: RequestEvent, cacheName: string): Promise<Response> {
  const { request } = event;
  const answer = fetch(request);
  event.waitUntil(answer.then((response) => keepCopy(request, response, cacheName)).catch(() => {}));
  try {
    const response = await answer;
    return isCacheable(response) ? response : ((await findStored(request)) ?? response);
  } catch (error) {
    const stored = await findStored(request);
    if (stored) return stored;
    throw error;
  }
}

async function cacheFirst(event: RequestEvent, cacheName: string, options?: RequestInit): Promise<Response> {
  const { request } = event;
  const stored = await findStored(request);
  if (stored) return stored;
  const response = await fetch(request, options);
  event.waitUntil(keepCopy(request, response, cacheName));
  return response;
}

async function keepCopy(request: Request, response: Response, cacheName: string): Promise<void> {
  if (!isCacheable(response)) return;
  const copy = response.clone();
  if (cacheName === SHELL_CACHE && (await isOfOtherBuild(copy.clone()))) return;
  await queueCacheResponseBestEffort(request, copy, cacheName);
}

/** Another build's page can't be opened offline from here: its files aren't stored. */
async function isOfOtherBuild(page: Response): Promise<boolean> {
  const { buildId } = readPageDeclaration(await page.text());
  return WORKER_BUILD !== null && buildId !== null && buildId !== WORKER_BUILD;
}

/** Unreadable caches hold nothing. */
function findStored(request: RequestInfo): Promise<Response | undefined> {
  return caches.match(request).catch(() => undefined);
}

/** A missing file of the build gets an answer that the page's recovery knows. */
async function orUnavailable(request: Request, answer: Promise<Response>): Promise<Response> {
  const response = await answer.catch(() => undefined);
  return isCacheable(response) ? response : offlineAssetResponse(request);
}

function offlineAssetResponse({ destination, url }: Request): Response {
  const isStyle = destination === "style" || new URL(url).pathname.endsWith(".css");
  return new Response(isStyle ? `/* ${UNAVAILABLE} */` : `throw new Error(${JSON.stringify(UNAVAILABLE)});`, {
    status: 503,
    statusText: "Offline Asset Unavailable",
    headers: {
      "Cache-Control": "no-store",
      "Content-Type": `text/${isStyle ? "css" : "javascript"}; charset=utf-8`,
      "X-Provendi-Offline-Fallback": "asset-unavailable",
    },
  });
}
