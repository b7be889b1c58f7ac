import { USER_AI_ACCOUNTS_CHANGED_EVENT } from "../accounts/userAccounts";
import { settleOpenRouterConnection } from "./connection";
import { followOpenRouterConnection } from "./connectionState";
import { type AccountReadiness, checkAccounts, checkOpenRouter } from "./readinessChecks";
import { type AiReadinessStatus, aiReadiness } from "./readinessStatus";

/** Fired whenever AI work can start again, for what has been waiting. */
const AI_READY_EVENT = "provendi-ai-ready";
const AI_READINESS_BACKOFF_MS = [15_000, 30_000, 60_000, 120_000];
const LONGEST_BACKOFF_MS = 300_000;
const CONNECTED_MS = 300_000;
/** Coming back to the window asks for a check, but not again and again. */
const SHORTEST_GAP_MS = 15_000;
const SOON_MS = 100;
const LONGEST_CHECK_MS = 10_000;
/** A limit without a time may end at any moment. */
const UNKNOWN_LIMIT_MS = 60_000;

let checkNow: (() => void) | undefined;

/** Checks at once, as a user who presses a button expects. */
export function retryAiReadiness(): void {
  checkNow?.();
}

/** Keeps `aiReadiness` true while the page is visible and online. Gives the function that ends it. */
export default function startAiReadiness(): () => void {
  let running: AbortController | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let startedAt = Number.NEGATIVE_INFINITY;
  let failures = 0;
  const isVisible = () => document.visibilityState !== "hidden";

  function setStatus(status: AiReadinessStatus): void {
    const before = aiReadiness.getState().status;
    if (status !== before) aiReadiness.setState({ status });
    if (status === "connected" && before !== "connected") window.dispatchEvent(new Event(AI_READY_EVENT));
  }

  function cancel(): void {
    clearTimeout(timer);
    running?.abort();
    running = undefined;
  }

  function setAll(status: "checking" | "offline"): void {
    aiReadiness.setState({ accounts: status, gemini: status, openrouter: status });
    setStatus(status);
  }

  function goOffline(): void {
    cancel();
    startedAt = Number.NEGATIVE_INFINITY;
    setAll("offline");
  }

  function schedule(delay: number): void {
    clearTimeout(timer);
    if (isVisible() && navigator.onLine) timer = setTimeout(check, delay);
  }

  function request(): void {
    if (!navigator.onLine) goOffline();
    else if (!running) schedule(Math.max(SOON_MS, startedAt + SHORTEST_GAP_MS - Date.now()));
  }

  /** Whatever was known or under way no longer counts. */
  function requestAfresh(): void {
    cancel();
    failures = 0;
    setAll("checking");
    startedAt = Number.NEGATIVE_INFINITY;
    request();
  }

  async function check(): Promise<void> {
    const own = new AbortController();
    running = own;
    startedAt = Date.now();
    const isCurrent = () => running === own && navigator.onLine;
    const [accounts, openrouter] = await withinLimit(own, [
      checkAccounts(own.signal).then((found) => {
        if (!isCurrent()) return found;
        aiReadiness.setState({ accounts: found.all, gemini: found.gemini });
        // Whoever waits needn't wait for the others as well.
        if (found.all === "connected") setStatus("connected");
        return found;
      }),
      checkOpenRouter(own.signal),
    ]);
    if (running !== own) return;
    running = undefined;
    if (!navigator.onLine) return goOffline();
    aiReadiness.setState({ accounts: accounts.all, gemini: accounts.gemini, openrouter });
    const { status, nextCheck } = judge(accounts, openrouter);
    setStatus(status);
    if (nextCheck !== "later") failures = 0;
    if (nextCheck === "later") schedule(AI_READINESS_BACKOFF_MS[failures++] ?? LONGEST_BACKOFF_MS);
    else if (nextCheck !== "never") schedule(nextCheck);
  }

  const listening = new AbortController();
  const listen = (target: EventTarget, name: string, handler: () => void) =>
    target.addEventListener(name, handler, { signal: listening.signal });
  listen(window, "online", requestAfresh);
  listen(window, "offline", goOffline);
  listen(window, "focus", request);
  listen(window, "pageshow", request);
  listen(document, "visibilitychange", () => (isVisible() ? request() : clearTimeout(timer)));
  listen(window, USER_AI_ACCOUNTS_CHANGED_EVENT, requestAfresh);
  const unfollow = followOpenRouterConnection(requestAfresh);
  checkNow = requestAfresh;
  // A change that was cut off together with its window would look as if it never ended.
  settleOpenRouterConnection().catch(() => undefined);
  request();

  return () => {
    checkNow = undefined;
    listening.abort();
    unfollow();
    cancel();
    aiReadiness.setState(aiReadiness.getInitialState(), true);
  };
}

interface Verdict {
  readonly status: AiReadinessStatus;
  /** In milliseconds, or later each time. Nothing but the user can mend what is never checked again. */
  readonly nextCheck: number | "later" | "never";
}

/** One account that reads is enough, whatever is wrong with the others. */
function judge({ all, limitEnds }: AccountReadiness, openrouter: AiReadinessStatus): Verdict {
  const isUnchecked = openrouter === "unavailable";
  if (all === "connected") return { status: "connected", nextCheck: isUnchecked ? SHORTEST_GAP_MS : CONNECTED_MS };
  if (all === "checking") return { status: "checking", nextCheck: SHORTEST_GAP_MS };
  if (openrouter === "connected") return { status: "connected", nextCheck: CONNECTED_MS };
  if (openrouter === "reconnect-required") return { status: openrouter, nextCheck: "never" };
  if (isUnchecked || all === "unavailable") return { status: "unavailable", nextCheck: "later" };
  if (all === "limited") {
    const wait = limitEnds === undefined ? UNKNOWN_LIMIT_MS : limitEnds - Date.now();
    return { status: "unavailable", nextCheck: Math.min(Math.max(wait, 1000), CONNECTED_MS) };
  }
  return { status: all, nextCheck: "never" };
}

/** What hasn't answered in time couldn't be checked. */
async function withinLimit(
  limit: AbortController,
  [accounts, openrouter]: readonly [Promise<AccountReadiness>, Promise<AiReadinessStatus>],
): Promise<readonly [AccountReadiness, AiReadinessStatus]> {
  const timer = setTimeout(() => limit.abort(), LONGEST_CHECK_MS);
  const ended = new Promise<void>((resolve) => {
    limit.signal.addEventListener("abort", () => {
      clearTimeout(timer);
      resolve();
    });
  });
  const found = await Promise.all([
    Promise.race([accounts, ended.then(() => UNCHECKED)]),
    Promise.race([openrouter, ended.then(() => "unavailable" as const)]),
  ]);
  clearTimeout(timer);
  return found;
}

const UNCHECKED: AccountReadiness = { all: "unavailable", gemini: "unavailable" };
