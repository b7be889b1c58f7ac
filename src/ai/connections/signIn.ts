import { membersOf, parseJson } from "../../base/guards";
import { keepWindowValue, readWindowValue } from "../../storage/windowStore";
import {
  isOpenRouterAccountKey,
  prepareForSignIn,
  readOpenRouterDatabaseGeneration,
  storeOpenRouterConnection,
} from "./connection";
import { fenceOf, readConnectionFence, readOpenRouterConnectionState } from "./connectionState";
import { forgetSignIn, keepSignIn, readSignIn } from "./keptSignIn";
import { openRouterAddress } from "./openRouterAddress";
import { classifyOpenRouterError } from "./openRouterError";

export const CALLBACK_PATH = "/openrouter/callback";
const LONGEST_SIGN_IN_MS = 900_000;
const CLOCK_DRIFT_MS = 30_000;
const LONGEST_EXCHANGE_MS = 30_000;
const CHANGED = "The OpenRouter connection changed. Connect again.";

/**
 * Leads the user to OpenRouter's own page, which sends them back with a code for one use. The code is worth nothing
 * without the verifier, which stays in this window.
 */
export async function startOpenRouterSignIn(returnUrl = ""): Promise<void> {
  // The browser would put its own error page in the place of this one.
  if (!navigator.onLine) throw new Error("This device is offline. Connect to the internet, then try again.");
  await prepareForSignIn();
  const ground = readOpenRouterConnectionState();
  if (ground.state === "changing" || ground.state === "unavailable") {
    throw new Error("Please wait for the OpenRouter connection change to finish, then connect again.");
  }
  const connectionFence = fenceOf(ground);
  const databaseGeneration = await readOpenRouterDatabaseGeneration();
  const verifier = toBase64Url(crypto.getRandomValues(new Uint8Array(48)));
  const state = toBase64Url(crypto.getRandomValues(new Uint8Array(24)));
  const digest = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(verifier));
  if (readConnectionFence() !== connectionFence) throw new Error(CHANGED);

  keepSignIn({
    state,
    verifier,
    returnUrl: /^\/(?!\/)/.test(returnUrl) ? returnUrl : `${location.pathname}${location.search}`,
    createdAt: Date.now(),
    connectionFence,
    databaseGeneration,
  });
  const page = new URL(openRouterAddress("/auth"));
  page.searchParams.set("callback_url", callbackAddress(new URL(location.origin), state));
  page.searchParams.set("code_challenge", toBase64Url(new Uint8Array(digest)));
  page.searchParams.set("code_challenge_method", "S256");
  location.assign(page);
}

const RETURN_KEY = "provendi.recipe-connection.resume.v1";

/** The sign-in from Account & Connections, which finds its controls open when the user is back. */
export async function beginRecipeConnectionSignIn(): Promise<void> {
  keepWindowValue(RETURN_KEY, "1");
  await startOpenRouterSignIn("/framework/?screen=account-connections&recipeConnection=returned");
}

/** Whether this window has just been away for that sign-in. Says so once. */
export function consumeRecipeConnectionResume(): boolean {
  const isReturn = readWindowValue(RETURN_KEY) === "1";
  keepWindowValue(RETURN_KEY, null);
  return isReturn;
}

/**
 * OpenRouter takes secure addresses and plain `localhost`. On this machine's other names, the app server passes the
 * callback on to the one where the sign-in began: only that one has its record.
 */
export function callbackAddress(origin: URL, state: string): string {
  const address = new URL(CALLBACK_PATH, origin);
  if (origin.protocol === "http:" && origin.hostname !== "localhost") {
    address.searchParams.set("host", origin.hostname);
    address.hostname = "localhost";
  }
  address.searchParams.set("state", state);
  return address.href;
}

/** Trades the code for the account's key and stores it. Gives the address to return to. */
export async function completeOpenRouterSignIn(code: string, state: string): Promise<string> {
  const record = readSignIn();
  if (!record) throw new Error("This sign-in could not be matched to Provendi. Return and connect again.");
  const isMatch = record.state === state && /^[\w-]{32}$/.test(state) && /^[\w-]{43,128}$/.test(record.verifier);
  if (!isMatch) {
    throw new Error(
      "The OpenRouter sign-in could not be matched to this device. Return to Provendi and connect again.",
    );
  }
  const age = Date.now() - record.createdAt;
  if (!(age <= LONGEST_SIGN_IN_MS && age >= -CLOCK_DRIFT_MS)) {
    forgetSignIn();
    throw new Error("The OpenRouter sign-in expired. Return to Provendi and connect again.");
  }
  const { state: now } = readOpenRouterConnectionState();
  if (readConnectionFence() !== record.connectionFence || now === "changing" || now === "unavailable") {
    throw new Error(CHANGED);
  }
  if (!/^[\w-]{1,2048}$/.test(code)) throw new Error("OpenRouter did not return a usable sign-in. Connect again.");

  // From here on nobody can complete it a second time.
  forgetSignIn();
  const key = await exchangeCode(code, record.verifier);
  if (readConnectionFence() !== record.connectionFence) throw new Error(CHANGED);
  await storeOpenRouterConnection(key, record);
  return record.returnUrl;
}

async function exchangeCode(code: string, verifier: string): Promise<string> {
  let response: Response;
  try {
    response = await fetch(openRouterAddress("/api/v1/auth/keys"), {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      cache: "no-store",
      signal: AbortSignal.timeout(LONGEST_EXCHANGE_MS),
      body: JSON.stringify({ code, code_verifier: verifier, code_challenge_method: "S256" }),
    });
  } catch (cause) {
    throw new Error("OpenRouter could not be connected.", { cause });
  }
  const body = parseJson(await response.text().catch(() => ""));
  const answer = membersOf(body);
  if (response.ok && isOpenRouterAccountKey(answer.key)) return answer.key;
  const fallback = "OpenRouter could not complete the connection.";
  throw new Error(classifyOpenRouterError(answer.error, { fallback }).message);
}

function toBase64Url(bytes: Uint8Array): string {
  return btoa(String.fromCharCode(...bytes))
    .replaceAll("+", "-")
    .replaceAll("/", "_")
    .replaceAll("=", "");
}
