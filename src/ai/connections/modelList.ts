import { isRecord, parseJson } from "../../base/guards";
import { lazy } from "../../base/lazy";
import { readOpenRouterConnection } from "./connection";
import { followOpenRouterConnection, readConnectionFence, readOpenRouterConnectionState } from "./connectionState";
import { openRouterAddress } from "./openRouterAddress";
import { classifyOpenRouterError, OpenRouterRequestError } from "./openRouterError";
import { type OpenRouterModel, parseOpenRouterModel } from "./openRouterModel";
import { isPaidOpenRouterUseAllowed } from "./usagePolicy";

const LONGEST_REQUEST_MS = 30_000;
const KEPT_MS = 60_000;
const CANCELLED = "Model availability check cancelled.";

/** One request, shared by all who ask for the same list while it runs. */
interface Listing {
  readonly models: Promise<readonly OpenRouterModel[]>;
  readonly controller: AbortController;
  waiting: number;
  /** Until when its answer is good; while it runs, for as long as it takes. */
  goodUntil: number;
}

const listings = new Map<string, Listing>();
const followOnce = lazy(() => followOpenRouterConnection(clearOpenRouterModelCache));

/** The models that the user's account may use now. Kept for a minute, and dropped when the connection changes. */
export async function loadOpenRouterModels(
  imagesOnly: boolean,
  signal?: AbortSignal,
): Promise<readonly OpenRouterModel[]> {
  signal?.throwIfAborted();
  followOnce();
  const { state } = readOpenRouterConnectionState();
  if (state !== "active" && state !== "legacy") throw notConnected();
  const fence = readConnectionFence();
  const connection = await readOpenRouterConnection();
  signal?.throwIfAborted();
  if (readConnectionFence() !== fence) throw new Error("The OpenRouter connection changed. Try again.");
  if (!connection) throw notConnected(" Connect OpenRouter to continue. Your saved photos are kept.");

  const scope = JSON.stringify([fence, connection.connectedAt, isPaidOpenRouterUseAllowed(), imagesOnly]);
  let listing = listings.get(scope);
  if (!listing || listing.controller.signal.aborted || listing.goodUntil <= Date.now()) {
    listing = startListing(connection.key, imagesOnly, scope);
    listings.set(scope, listing);
  }
  return await shareListing(listing, signal);
}

/** Also ends the requests under way. */
export function clearOpenRouterModelCache(): void {
  const dropped = [...listings.values()];
  listings.clear();
  for (const { controller } of dropped) controller.abort(new DOMException(CANCELLED, "AbortError"));
}

function notConnected(advice = ""): Error {
  clearOpenRouterModelCache();
  return new Error(`OpenRouter is not connected on this device.${advice}`);
}

function startListing(key: string, imagesOnly: boolean, scope: string): Listing {
  const controller = new AbortController();
  const timer = setTimeout(() => {
    const message = "OpenRouter model availability check timed out. Try again.";
    controller.abort(new DOMException(message, "TimeoutError"));
  }, LONGEST_REQUEST_MS);
  const forget = () => {
    if (listings.get(scope) === listing) listings.delete(scope);
  };
  const models = fetchOpenRouterModels(key, imagesOnly, controller.signal).then((found) => {
    controller.signal.throwIfAborted();
    return found;
  });
  const listing: Listing = { models, controller, waiting: 0, goodUntil: Number.POSITIVE_INFINITY };
  models
    .then((found) => {
      listing.goodUntil = Date.now() + KEPT_MS;
      if (found.length === 0) forget();
    }, forget)
    .finally(() => clearTimeout(timer));
  return listing;
}

/** Each caller may give up by itself. The request ends with the last of them. */
async function shareListing(listing: Listing, signal?: AbortSignal): Promise<readonly OpenRouterModel[]> {
  listing.waiting += 1;
  let stopWaiting = () => {};
  const givenUp = new Promise<never>((_, reject) => {
    stopWaiting = () => reject(signal?.reason);
    signal?.addEventListener("abort", stopWaiting);
  });
  try {
    return await Promise.race([listing.models, givenUp]);
  } finally {
    signal?.removeEventListener("abort", stopWaiting);
    listing.waiting -= 1;
    if (listing.waiting === 0 && listing.goodUntil === Number.POSITIVE_INFINITY) {
      listing.controller.abort(new DOMException(CANCELLED, "AbortError"));
    }
  }
}

async function fetchOpenRouterModels(
  key: string,
  imagesOnly: boolean,
  signal: AbortSignal,
): Promise<readonly OpenRouterModel[]> {
  const response = await fetch(openRouterAddress("/api/v1/models/user"), {
    headers: { Authorization: `Bearer ${key}` },
    cache: "no-store",
    signal,
  });
  const body = parseJson(await response.text());
  if (!response.ok || !isRecord(body) || !Array.isArray(body.data)) {
    const facts = { responseStatus: response.status, retryAfter: response.headers.get("Retry-After") };
    const fallback = "OpenRouter model availability could not be loaded.";
    throw new OpenRouterRequestError(classifyOpenRouterError(body, { ...facts, fallback }));
  }
  const models = body.data.flatMap((entry) => parseOpenRouterModel(entry) ?? []);
  return Object.freeze(imagesOnly ? models.filter(({ supportsImages }) => supportsImages) : models);
}
