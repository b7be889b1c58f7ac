/*
 * Keeps the Poe status, the enabled kinds and the running action in step with the account.
 * Mounting starts a check, and each good check may set a timer for the next: soon during a
 * sign-in, or just after the connection expires. Checks and actions share one controller and one
 * timer, so starting either ends the other, and an action is followed by a new check. The given
 * first status only fills the time until the first check answers.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { messageOf } from "../../../../base/errors";
import { withStoredData } from "../../../../storage/withStoredData";
import {
  disablePoeReaders,
  isPoeReaderEnabled,
  POE_READER_KINDS,
  type PoeReaderKind,
  type PoeReaderStatus,
  readPoeReaderStatus,
  sendPoeReaderAction,
  setPoeReaderEnabled,
} from "../../../accounts/poe/poeReader";

export type PoeAction = "connect" | "cancel" | "disconnect";

const SIGN_IN_POLL_MS = 1500;
/** Timers beyond 24 days would end at once. */
const LONGEST_TIMER_MS = 2_000_000_000;

const readEnabledKinds = () => POE_READER_KINDS.filter(isPoeReaderEnabled);

/** The user's Poe account as it stands, for as long as it is shown, and what it may read. */
export function usePoeReader(first: PoeReaderStatus | undefined) {
  const [status, setStatus] = useState(first);
  const [enabledKinds, setEnabledKinds] = useState(readEnabledKinds);
  const [action, setAction] = useState<PoeAction>();
  const [hasFailed, setFailed] = useState(false);
  const [note, setNote] = useState("");
  const running = useRef<AbortController>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Callers must keep the returned controller and look at its signal after waiting: once it is
  // aborted, a newer run owns the state and the old answer is dropped.
  function begin(): AbortController {
    running.current?.abort();
    clearTimeout(timer.current);
    running.current = new AbortController();
    return running.current;
  }

  async function check(): Promise<void> {
    const own = begin();
    try {
      const read = await readPoeReaderStatus(own.signal);
      if (own.signal.aborted) return;
      setStatus(read);
      setFailed(false);
      const delay = findNextCheck(read);
      if (delay !== undefined) timer.current = setTimeout(check, delay);
    } catch {
      if (!own.signal.aborted) setFailed(true);
    }
  }

  async function act(wanted: PoeAction): Promise<void> {
    if (action) return;
    const own = begin();
    setAction(wanted);
    setNote("");
    setFailed(false);
    try {
      const answer = await sendPoeReaderAction(wanted, own.signal);
      if (own.signal.aborted) return;
      setStatus(answer);
      // The kinds are turned off before they are read again below, or the ticks would still show
      // them as enabled.
      if (wanted === "disconnect" && !answer.connected) setNote(await turnOff());
      setEnabledKinds(readEnabledKinds());
    } catch (error) {
      if (own.signal.aborted) return;
      setNote(messageOf(error, "Provendi could not update the Poe connection."));
    }
    setAction(undefined);
    // Runs after success and failure alike, and sets the timer again that begin cleared.
    void check();
  }

  async function enable(kind: PoeReaderKind, isWanted: boolean): Promise<void> {
    try {
      await withStoredData(() => setPoeReaderEnabled(kind, isWanted));
      setNote("");
    } catch {
      setNote("Provendi could not save this reader choice on this device.");
    }
    // Asked afresh instead of taken from isWanted, so the tick doesn't claim a choice that failed
    // to save.
    setEnabledKinds(readEnabledKinds());
  }

  const start = useEffectEvent(() => void check());
  useEffect(() => {
    start();
    return () => {
      running.current?.abort();
      clearTimeout(timer.current);
    };
  }, []);

  return { status, enabledKinds, action, hasFailed, note, check, act, enable };
}

function findNextCheck({ connected, expiresAt, authorization }: PoeReaderStatus): number | undefined {
  if (authorization?.status === "waiting") return SIGN_IN_POLL_MS;
  if (!connected || expiresAt === undefined) return undefined;
  // An expiry 60,000 ms away gives a check after 60,100 ms, just past it. One 40 days away is cut
  // to 2,000,000,000 ms, about 23 days, and that check then sets the next timer.
  return Math.min(expiresAt - Date.now() + 100, LONGEST_TIMER_MS);
}

async function turnOff(): Promise<string> {
  try {
    await withStoredData(disablePoeReaders);
    return "Poe Gemma is disconnected on this device.";
  } catch {
    // The failure becomes a sentence instead of an error, so act still goes on to refresh the
    // kinds.
    return "Poe Gemma is disconnected. Clear any remaining Poe reader choices below.";
  }
}
