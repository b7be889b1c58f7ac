import { prepareCapturedScanImage } from "../../../storage/media/imagePreparation";
import { isOpenRouterAccountKey } from "../../connections/connection";
import { followOpenRouterConnection, readConnectionFence } from "../../connections/connectionState";
import { type RecipeConnection, resolveRecipeConnectionKey } from "../../connections/recipeConnection";
import { isRecipeConnectionId, type RecipeReaderSettings } from "../../connections/recipeReaderChoice";
import {
  checkMiniMaxKeyStatus,
  checkMiniMaxModelEndpoint,
  MINIMAX_RECIPE_MODEL_ID,
  readMiniMaxAnswer,
} from "./miniMaxChecks";
import { MiniMaxRecipeError, refuseUnless } from "./miniMaxError";
import { checkChosenPhotos, composeMiniMaxRequest, preparePhotos } from "./miniMaxPhotos";
import { fetchApprovedReaderAddress, type HttpClient } from "./miniMaxRequests";

type MiniMaxConsent = Extract<RecipeReaderSettings, { reader: "minimax" }>["miniMaxConsent"];

/** What the reader works with. Tests bring their own. */
export interface MiniMaxReaderDependencies {
  readonly httpClient: HttpClient;
  readonly readCredential: () => Promise<RecipeConnection | null>;
  readonly prepareImage: (photo: string) => Promise<string>;
  readonly now: () => number;
  readonly requestId: () => string;
  readonly timeoutMs: number;
}

/** The plain text of the pages, and who read it. */
export interface MiniMaxTranscription {
  readonly text: string;
  readonly provider: "openrouter";
  readonly accountId: "openrouter-recipe";
  readonly modelId: typeof MINIMAX_RECIPE_MODEL_ID;
  readonly requestId: string;
}

interface StepOptions {
  readonly signal?: AbortSignal | undefined;
  readonly dependencies?: Partial<MiniMaxReaderDependencies> | undefined;
}

interface ReadingOptions extends StepOptions {
  readonly consent: MiniMaxConsent;
  readonly onProgress?: ((message: string) => unknown) | undefined;
}

const LONGEST_MS = 90_000;
const DEFAULTS: MiniMaxReaderDependencies = {
  httpClient: (address, options) => fetch(address, options),
  readCredential: resolveRecipeConnectionKey,
  prepareImage: prepareCapturedScanImage,
  now: Date.now,
  requestId: () => crypto.randomUUID(),
  timeoutMs: LONGEST_MS,
};

/**
 * Reads recipe photos with the one free model of MiniMax, over the user's own account. No photo leaves before it is
 * certain that this costs nothing and that nobody else gets them, and nothing is ever tried twice.
 */
export async function readRecipePhotosWithMiniMax(
  photos: readonly string[],
  { consent, onProgress, ...options }: ReadingOptions,
): Promise<MiniMaxTranscription> {
  const { ownAccount, sendTheseRecipePhotos, standardMiniMaxDataPolicy, connectionId } = consent;
  const isApproved = [ownAccount, sendTheseRecipePhotos, standardMiniMaxDataPolicy].every((flag) => flag === true);
  const approve = "Approve your account, these photos, and MiniMax’s photo handling before reading.";
  refuseUnless(isApproved && isRecipeConnectionId(connectionId), "permission", approve);
  checkChosenPhotos(photos);

  const followsConnection = !options.dependencies?.readCredential;
  return runMiniMaxReaderStep(options, followsConnection, async ({ dependencies, signal }) => {
    const report = async (message: string) => {
      await onProgress?.(message);
      signal.throwIfAborted();
    };
    await report("Please wait — checking your free recipe reader.");
    const key = await readKey(dependencies, connectionId);
    signal.throwIfAborted();
    await checkKey(key, dependencies, signal);
    await checkModel(dependencies, signal);

    const prepared = await preparePhotos(photos, dependencies.prepareImage, signal);
    await report("Reading your recipe photos. You can review and correct the result before saving.");
    const body = await composeMiniMaxRequest(prepared);
    signal.throwIfAborted();
    const answer = await fetchApprovedReaderAddress(dependencies.httpClient, "chat", { signal, key, body });
    await checkKey(key, dependencies, signal);

    const text = readMiniMaxAnswer(answer);
    const requestId = dependencies.requestId();
    const isNamed = /^[\w.:-]{1,160}$/.test(requestId);
    refuseUnless(isNamed, "response", "The recipe reading could not be identified safely.");
    return {
      text,
      provider: "openrouter",
      accountId: "openrouter-recipe",
      modelId: MINIMAX_RECIPE_MODEL_ID,
      requestId,
    };
  });
}

/** Resolves when an account could read photos now, for nothing. Sends none. */
export async function checkMiniMaxRecipeCredential(key: string, options: StepOptions = {}): Promise<void> {
  const invalid = "This OpenRouter recipe connection is invalid. Connect again.";
  refuseUnless(isOpenRouterAccountKey(key), "authentication", invalid);
  await runMiniMaxReaderStep(options, false, async ({ dependencies, signal }) => {
    await checkKey(key, dependencies, signal);
    await checkModel(dependencies, signal);
  });
}

async function readKey({ readCredential }: MiniMaxReaderDependencies, approvedId: string): Promise<string> {
  let credential: RecipeConnection | null;
  try {
    credential = await readCredential();
  } catch {
    const unread = "Your OpenRouter connection could not be read. Connect again.";
    throw new MiniMaxRecipeError("authentication", unread);
  }
  const isUsable = credential && isOpenRouterAccountKey(credential.key);
  refuseUnless(isUsable, "authentication", "Connect your OpenRouter account before reading this recipe.");
  const { key, connectionId } = credential!;
  const isApproved = isRecipeConnectionId(connectionId) && connectionId.toLowerCase() === approvedId.toLowerCase();
  refuseUnless(
    isApproved,
    "connection-changed",
    "Your MiniMax recipe connection changed. Approve this connection in Account & Connections, then choose Retry.",
  );
  return key;
}

async function checkKey(key: string, { httpClient, now }: MiniMaxReaderDependencies, signal: AbortSignal) {
  const { data } = await fetchApprovedReaderAddress(httpClient, "key", { signal, key });
  checkMiniMaxKeyStatus(data, now());
}

async function checkModel({ httpClient }: MiniMaxReaderDependencies, signal: AbortSignal) {
  const { data } = await fetchApprovedReaderAddress(httpClient, "endpoints", { signal });
  checkMiniMaxModelEndpoint(data);
}

interface Run {
  readonly dependencies: MiniMaxReaderDependencies;
  readonly signal: AbortSignal;
}

/** Ends with the work, or as soon as it is cancelled, its time is over or the connection has changed. */
async function runMiniMaxReaderStep<Result>(
  { signal, dependencies: given }: StepOptions,
  followsConnection: boolean,
  work: (run: Run) => Promise<Result>,
): Promise<Result> {
  const dependencies = { ...DEFAULTS, ...given };
  const controller = new AbortController();
  const stopped = new Promise<never>((_, reject) => {
    controller.signal.addEventListener("abort", () => reject(controller.signal.reason));
  });
  const stop = () => {
    const message = "Recipe reading was cancelled or timed out. Your photos are kept.";
    controller.abort(new DOMException(message, "AbortError"));
  };
  const { timeoutMs } = dependencies;
  const limit = Number.isFinite(timeoutMs) ? Math.min(Math.max(timeoutMs, 1), LONGEST_MS) : LONGEST_MS;
  const timer = setTimeout(stop, limit);
  signal?.addEventListener("abort", stop);
  const fence = followsConnection ? readConnectionFence() : "";
  const unfollow =
    followsConnection &&
    followOpenRouterConnection(() => {
      if (readConnectionFence() !== fence) stop();
    });
  try {
    if (signal?.aborted) stop();
    const run = async () => {
      controller.signal.throwIfAborted();
      return work({ dependencies, signal: controller.signal });
    };
    return await Promise.race([stopped, run()]);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener("abort", stop);
    if (unfollow) unfollow();
  }
}
