/*
 * Asks an app that looks for its own updates how they stand, and turns its answers into the status
 * that the page shows. The Android app is asked over the bridge and answers with an event, so
 * overlapping checks share one pending answer. The Windows app answers a fetch, and a new check
 * there cancels the one before. Failures go through `keeper.fail`, which keeps a known update of
 * the same app on offer. `ask` tells only that a request was posted, so the mark for installing is
 * taken back after a set time.
 */
import { parseJson } from "../../../base/guards";
import { settleWithin } from "../../../base/settleWithin";
import { getNativeShellMode, hasNativeUpdateBridge } from "../shellMode";
import { type NativeUpdateState, NO_APP } from "./nativeUpdates";
import { HAND_OVER_MS, LONGEST_CHECK_MS, nameFailure, now, type StatusKeeper, type Updater } from "./statusKeeper";
import { NATIVE_UPDATE_STATUS_EVENT, parseNativeUpdateStatusMessage, toNativeUpdateState } from "./statusMessage";

const LONGEST_ANDROID_ANSWER_MS = 360_000;
const LONGEST_WINDOWS_ANSWER_MS = 100_000;
const LONGEST_ANSWER_LENGTH = 2048;

type Request = "check-updates" | "get-update-status" | "install-update";

/** For an app that looks for its updates itself: the page asks it how things stand, and shows what it says. */
export function createShellUpdater(keeper: StatusKeeper): Updater {
  keeper.publish({ integratedUpdater: hasNativeUpdateBridge() });
  if (!hasNativeUpdateBridge()) return { check: async () => keeper.store(NO_APP), install() {}, stop() {} };
  return getNativeShellMode() === "android" ? createAndroidUpdater(keeper) : createWindowsUpdater(keeper);
}

function createAndroidUpdater(keeper: StatusKeeper): Updater {
  // Set only while a check waits. A status that comes unasked is still applied, but has nobody to
  // resolve.
  let answer: ((status: NativeUpdateState) => void) | undefined;
  // Kept apart from the keeper's status, which may still say "update-available" after a failed
  // check.
  let hasFailed = false;
  /** The hand-over in hand. Whoever waited for something goes on only with its own. */
  let handOver: object | undefined;

  const apply = (status: NativeUpdateState) => {
    hasFailed = isFailure(status);
    return hasFailed ? keeper.fail(status) : keeper.succeed(status);
  };
  let asking: Promise<NativeUpdateState> | undefined;
  const askApp = () => {
    // The promise's function runs before `asking` is assigned. An answer inside it would clear
    // `asking` too early, and a settled promise would then stay there for good; that is why the
    // request waits for a microtask.
    asking ??= new Promise<NativeUpdateState>((resolve) => {
      const fail = () => answer?.(apply(describeFailure(keeper)));
      const timer = setTimeout(fail, LONGEST_ANDROID_ANSWER_MS);
      answer = (status) => {
        clearTimeout(timer);
        answer = undefined;
        asking = undefined;
        resolve(status);
      };
      // In a task of its own: an app may answer at once.
      queueMicrotask(() => ask("get-update-status") || fail());
    });
    return asking;
  };
  const hear = (event: Event) => {
    const message = parseNativeUpdateStatusMessage((event as CustomEvent).detail, "android");
    if (!message) return;
    // "checking" is no answer: it leaves the waiting check open, and never covers an update on
    // offer.
    if (message.state !== "checking") {
      const status = apply(toNativeUpdateState(message));
      answer?.(status);
    } else if (keeper.read().state !== "update-available") keeper.startChecking(toNativeUpdateState(message));
  };

  const endHandOver = () => {
    handOver = undefined;
    keeper.publish({ installing: false });
  };
  const mayInstall = () => !document.hidden && navigator.onLine;
  const install = async () => {
    if (handOver || !mayInstall()) return;
    // The app itself is too old for this update, so it is told to check instead of install, and no
    // hand-over begins.
    if (keeper.read().aiNativePrerequisite) return void ask("check-updates");
    if (!isOnOffer(keeper.read())) return;
    // An empty object serves as a token. If the hand-over ends during the wait and another begins,
    // `handOver` holds a different object and this call gives up.
    const own = {};
    handOver = own;
    keeper.publish({ installing: true });
    // A check under way may change what is on offer, and after a failed one the app is asked once more.
    const check = asking ?? (hasFailed ? askApp() : undefined);
    if (check) await settleWithin(check, LONGEST_CHECK_MS);
    if (handOver !== own) return;
    const status = keeper.read();
    // Everything is tested again, since the wait may have changed it. `hasFailed` is needed too:
    // after a failure the keeper can still show the old offer.
    const isWanted = mayInstall() && !hasFailed && isOnOffer(status) && !status.aiNativePrerequisite;
    if (!isWanted || !ask("install-update")) return endHandOver();
    // The token keeps this timer from ending a newer hand-over: if the first is cut off after 3
    // seconds and another begins at 4, the first timer fires at 8 and finds a token that isn't its
    // own.
    setTimeout(() => handOver === own && endHandOver(), HAND_OVER_MS);
  };

  const leave = () => document.hidden && endHandOver();
  window.addEventListener(NATIVE_UPDATE_STATUS_EVENT, hear);
  window.addEventListener("offline", endHandOver);
  window.addEventListener("pagehide", endHandOver);
  document.addEventListener("visibilitychange", leave);
  return {
    // During a hand-over no new question goes out, and the caller gets what is known.
    check: async () => (handOver ? keeper.read() : askApp()),
    install,
    stop() {
      window.removeEventListener(NATIVE_UPDATE_STATUS_EVENT, hear);
      window.removeEventListener("offline", endHandOver);
      window.removeEventListener("pagehide", endHandOver);
      document.removeEventListener("visibilitychange", leave);
      endHandOver();
      // Settles a check that still waits, which also clears its timer. Otherwise its caller could
      // wait for up to six minutes.
      answer?.(keeper.read());
    },
  };
}

function createWindowsUpdater(keeper: StatusKeeper): Updater {
  let running: AbortController | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function check(): Promise<NativeUpdateState> {
    // The aborted check finds another one in `running`, stores nothing and returns what the keeper
    // holds.
    running?.abort();
    if (!navigator.onLine) return keeper.fail(describeFailure(keeper));
    const own = new AbortController();
    running = own;
    if (keeper.read().state !== "update-available") keeper.startChecking({ platform: "windows" });
    let status: NativeUpdateState | undefined;
    try {
      status = await fetchWindowsContentStatus(
        AbortSignal.any([own.signal, AbortSignal.timeout(LONGEST_WINDOWS_ANSWER_MS)]),
      );
    } catch {
      // It counts as a failed check.
    }
    // True also after `stop`, which clears `running`.
    if (running !== own) return keeper.read();
    running = undefined;
    if (status && !isFailure(status)) return keeper.succeed(status);
    return keeper.fail(describeFailure(keeper, status?.state));
  }
  /** The rest comes with the answers to checks. */
  const hear = (event: Event) => {
    const message = parseNativeUpdateStatusMessage((event as CustomEvent).detail, "windows");
    // While a check runs, its own answer will tell the same, so the event is left out.
    if (message?.state !== "native-update-required" || running) return;
    if (keeper.read().state !== "update-available") keeper.succeed(toNativeUpdateState(message));
  };

  const install = () => {
    const status = keeper.read();
    if (status.aiNativePrerequisite) return void ask("check-updates");
    // `ask` stands last, so nothing is sent while an earlier hand-over is announced or no update
    // is on offer.
    if (timer !== undefined || !isOnOffer(status) || !ask("install-update")) return;
    keeper.publish({ installing: true });
    timer = setTimeout(() => {
      timer = undefined;
      keeper.publish({ installing: false });
    }, HAND_OVER_MS);
  };

  // Going offline cuts a running check short. `check` aborts it and reports the failure at once,
  // instead of after up to 100 seconds.
  const recheck = () => void (running && check());
  window.addEventListener(NATIVE_UPDATE_STATUS_EVENT, hear);
  window.addEventListener("offline", recheck);
  return {
    check,
    install,
    stop() {
      window.removeEventListener(NATIVE_UPDATE_STATUS_EVENT, hear);
      window.removeEventListener("offline", recheck);
      clearTimeout(timer);
      const last = running;
      // Cleared so that the aborted check doesn't report a failure of its own.
      running = undefined;
      last?.abort();
    },
  };
}

/** The app answers this request itself, under the page's own address. */
async function fetchWindowsContentStatus(signal: AbortSignal): Promise<NativeUpdateState> {
  const response = await fetch("/api/ai-updates/content-status", {
    cache: "no-store",
    credentials: "same-origin",
    redirect: "error",
    headers: { Accept: "application/json" },
    signal,
  });
  const text = response.ok ? await response.text() : "";
  // An answer of more than 2048 characters is refused before it is parsed.
  const message = text.length <= LONGEST_ANSWER_LENGTH && parseNativeUpdateStatusMessage(parseJson(text), "windows");
  if (!message || message.state === "checking") throw new Error("The app doesn't say how its updates stand.");
  return toNativeUpdateState(message);
}

function isOnOffer({ state, aiAvailableVersion }: NativeUpdateState): boolean {
  return state === "update-available" && Boolean(aiAvailableVersion);
}

function isFailure({ state }: NativeUpdateState): boolean {
  return state === "offline" || state === "unavailable";
}

function describeFailure(keeper: StatusKeeper, state?: NativeUpdateState["state"]): NativeUpdateState {
  // Being offline outweighs what the app said. Online, the app's own state is kept, and
  // "unavailable" stands in when it gave none.
  const failed = navigator.onLine && state ? state : nameFailure();
  const { installedVersion } = keeper.read();
  // Platform and installed version are carried over because `keeper.fail` compares them to tell
  // whether a known update belongs to the same app.
  return { ...NO_APP, state: failed, platform: getNativeShellMode(), installedVersion, checkedAt: now() };
}

/** Whether the app has been told. */
function ask(request: Request): boolean {
  if (!hasNativeUpdateBridge()) return false;
  try {
    globalThis.ProvendiAIUpdates?.postMessage(request);
    return true;
  } catch {
    return false;
  }
}
