import { isRecord, isText, parseJson } from "../../base/guards";
import { readOpenRouterConnection, settleOpenRouterConnection } from "./connection";
import { followOpenRouterConnection } from "./connectionState";
import { openRouterAddress } from "./openRouterAddress";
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

  function goOffline(): void {
    cancel();
    startedAt = Number.NEGATIVE_INFINITY;
    setStatus("offline");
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
    setStatus("checking");
    startedAt = Number.NEGATIVE_INFINITY;
    request();
  }

  async function check(): Promise<void> {
    const own = new AbortController();
    running = own;
    startedAt = Date.now();
    const status = await findStatus(own);
    if (running !== own) return;
    running = undefined;
    if (!navigator.onLine) return goOffline();
    setStatus(status);
    if (status === "connected") schedule(CONNECTED_MS);
    if (status !== "unavailable") failures = 0;
    else schedule(AI_READINESS_BACKOFF_MS[failures++] ?? LONGEST_BACKOFF_MS);
  }

  const listening = new AbortController();
  const listen = (target: EventTarget, name: string, handler: () => void) =>
    target.addEventListener(name, handler, { signal: listening.signal });
  listen(window, "online", requestAfresh);
  listen(window, "offline", goOffline);
  listen(window, "focus", request);
  listen(window, "pageshow", request);
  listen(document, "visibilitychange", () => (isVisible() ? request() : clearTimeout(timer)));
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

async function findStatus(limit: AbortController): Promise<AiReadinessStatus> {
  const { signal } = limit;
  const timer = setTimeout(() => limit.abort(), LONGEST_CHECK_MS);
  const ended = new Promise<AiReadinessStatus>((resolve) => {
    signal.addEventListener("abort", () => resolve("unavailable"));
  });
  const found = askOpenRouter(signal).catch((): AiReadinessStatus => "unavailable");
  const status = await Promise.race([found, ended]);
  clearTimeout(timer);
  return status;
}

async function askOpenRouter(signal: AbortSignal): Promise<AiReadinessStatus> {
  const connection = await readOpenRouterConnection();
  if (!connection) return "setup-required";
  const response = await fetch(openRouterAddress("/api/v1/key"), {
    headers: { Authorization: `Bearer ${connection.key}` },
    cache: "no-store",
    credentials: "omit",
    redirect: "error",
    signal,
  });
  if (response.status === 401 || response.status === 403) return "reconnect-required";
  const body = parseJson(await response.text());
  const account = isRecord(body) && isRecord(body.data) ? body.data : {};
  const isAccount = response.ok && isText(account.label) && typeof account.is_free_tier === "boolean";
  return isAccount ? "connected" : "unavailable";
}
