import { useEffect, useEffectEvent, useRef, useState } from "react";
import { UserAiError } from "../../../accounts/accountFailure";
import type { UserAiAccountsStatus } from "../../../accounts/accountStatus";
import { latestUserAiRetryTime } from "../../../accounts/accountTimes";
import {
  connectUserAiApi,
  readUserAiAccounts,
  refreshUserAiModels,
  USER_AI_ACCOUNTS_CHANGED_EVENT,
} from "../../../accounts/userAccounts";
import { followReturns } from "../../followReturns";

/** What all accounts are checked under. */
const CHECK_ALL = "all";
const CHECKING = "Checking your AI accounts…";
const SIGN_IN_POLL_MS = 1500;

interface Action {
  /** Which control shows that it is under way. */
  readonly key: string;
  readonly startNote: string;
  /** May answer with the note for its end. */
  readonly work: () => Promise<unknown>;
  readonly doneNote: string;
}

export type UserAiAccounts = ReturnType<typeof useUserAiAccounts>;

/** The user's AI accounts as they stand, and one change to them at a time. */
export function useUserAiAccounts() {
  const [status, setStatus] = useState<UserAiAccountsStatus>();
  const [now, setNow] = useState(0);
  const [isLoading, setLoading] = useState(true);
  const [busyKey, setBusyKey] = useState("");
  const [note, setNote] = useState(CHECKING);
  const [error, setError] = useState("");
  /** What went wrong with the last load. The next one may mend it. */
  const [loadError, setLoadError] = useState("");
  /** Taken at once: two presses may come before the page is drawn again. */
  const isActing = useRef(false);
  const latestLoad = useRef(0);

  async function load(): Promise<void> {
    const own = ++latestLoad.current;
    try {
      const read = await readUserAiAccounts();
      if (own !== latestLoad.current) return;
      setStatus(read);
      setNow(Date.now());
      setNote((shown) => (shown === CHECKING ? describeStatus(read) : shown));
      setLoadError(read.supported ? "" : "Install the app connection update to connect these accounts.");
    } catch (failure) {
      if (own !== latestLoad.current) return;
      setNote((shown) => (shown === CHECKING ? "" : shown));
      setLoadError(describe(failure, "Your AI accounts could not be checked. Try again."));
    }
    setLoading(false);
  }

  /** Runs the work unless another is under way. */
  async function act({ key, startNote, work, doneNote }: Action): Promise<void> {
    if (isActing.current) return;
    begin(key, startNote);
    try {
      const result = await work();
      setNote(typeof result === "string" ? result : doneNote);
      await load();
    } catch (failure) {
      setNote("");
      setError(describe(failure, "This connection could not be updated. Try again."));
    }
    end();
  }

  /** For the guide, which shows by itself what goes wrong. */
  async function connectGemini(code: string): Promise<UserAiAccountsStatus> {
    if (isActing.current) {
      const message = "Please wait for the current connection check to finish, then try again.";
      throw new UserAiError({ kind: "unavailable", code: "connection-busy", message });
    }
    begin("gemini", "Checking your Gemini connection…");
    try {
      const connected = await connectUserAiApi("gemini", code);
      setNote("Gemini connection check finished. Follow the message in the connection guide.");
      return connected;
    } catch (failure) {
      setNote("Gemini setup did not finish. You can open the guide to try again.");
      throw failure;
    } finally {
      end();
    }
  }

  function begin(key: string, startNote: string): void {
    isActing.current = true;
    setBusyKey(key);
    setNote(startNote);
    setError("");
  }

  function end(): void {
    isActing.current = false;
    setBusyKey("");
  }

  /** Asks the provider of each account. */
  function checkAgain(): Promise<void> {
    setLoadError("");
    return act({
      key: CHECK_ALL,
      startNote: CHECKING,
      work: checkAccounts,
      doneNote: "Your AI connections have been checked.",
    });
  }

  async function checkAccounts(): Promise<string | undefined> {
    const { supported, accounts } = await readUserAiAccounts();
    const checks = await Promise.allSettled(accounts.map(({ id }) => refreshUserAiModels(id)));
    const failed = checks.find((check) => check.status === "rejected");
    if (failed) throw failed.reason;
    return accounts.length > 0 ? undefined : describeStatus({ supported, accounts });
  }

  const reload = useEffectEvent(() => {
    if (document.visibilityState !== "hidden") void load();
  });
  useEffect(() => {
    reload();
    const onChange = () => reload();
    window.addEventListener(USER_AI_ACCOUNTS_CHANGED_EVENT, onChange);
    const unfollow = followReturns(onChange);
    return () => {
      latestLoad.current += 1;
      window.removeEventListener(USER_AI_ACCOUNTS_CHANGED_EVENT, onChange);
      unfollow();
    };
  }, []);

  const signIn = status?.authorization?.status;
  const lastSignIn = useRef(signIn);
  useEffect(() => {
    const wasWaiting = lastSignIn.current === "waiting";
    lastSignIn.current = signIn;
    if (wasWaiting && signIn === "complete") window.dispatchEvent(new Event(USER_AI_ACCOUNTS_CHANGED_EVENT));
    if (signIn !== "waiting") return;
    const timer = setInterval(() => reload(), SIGN_IN_POLL_MS);
    return () => clearInterval(timer);
  }, [signIn]);

  /** An account that waits is ready again by itself. */
  const isWaiting = status?.accounts.some((account) => (latestUserAiRetryTime(account) ?? 0) > now) ?? false;
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [isWaiting]);

  return {
    status,
    now,
    note: isLoading ? CHECKING : note,
    error: error || loadError,
    isLoading: isLoading || busyKey === CHECK_ALL,
    busyKey,
    isBusy: isLoading || busyKey !== "",
    isSigningIn: signIn === "waiting" && (status?.authorization?.expiresAt ?? 0) > now,
    act,
    connectGemini,
    checkAgain,
    setError,
    say(text: string) {
      setError("");
      setNote(text);
    },
    show(connected: UserAiAccountsStatus) {
      setStatus(connected);
      setNow(Date.now());
    },
    /** What the page last drew may be older. */
    isActing: () => isActing.current,
  };
}

function describeStatus({ supported, accounts }: UserAiAccountsStatus): string {
  if (!supported) return "The app connection update is required.";
  return accounts.length > 0
    ? "Your AI connections have been checked."
    : "Connect an AI account to read recipe photos.";
}

function describe(failure: unknown, fallback: string): string {
  return failure instanceof UserAiError ? failure.message : fallback;
}
