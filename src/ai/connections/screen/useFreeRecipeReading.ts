/*
 * Finds out whether MiniMax can read recipe photos with the saved OpenRouter connection, and saves
 * whether it shall. A check resolves the key, tests it unless that connection was already
 * confirmed, and merges the finding into one state object. Mounting, a changed choice, a changed
 * connection and a return to the page each start a check, and the newest one aborts the one
 * before. The confirmed connection id links both halves: choosing the reader is saved only for the
 * connection that a check found ready.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { withStoredData } from "../../../storage/withStoredData";
import { MiniMaxRecipeError } from "../../reading/miniMax/miniMaxError";
import { checkMiniMaxRecipeCredential } from "../../reading/miniMax/miniMaxReader";
import { followOpenRouterConnection, readConnectionFence } from "../connectionState";
import { acceptUncheckedKey, readUncheckedKey } from "../earlierConnection";
import { followReturns } from "../followReturns";
import { resolveRecipeConnectionKey } from "../recipeConnection";
import { RECIPE_READER_CHANGE_EVENT, readRecipeReaderChoice, saveRecipeReaderChoice } from "../recipeReaderChoice";

const LONGEST_CHECK_MS = 30_000;

interface FreeReading {
  readonly isChecking: boolean;
  readonly isSaved: boolean;
  readonly isReady: boolean;
  readonly isSelected: boolean;
  /** None where MiniMax isn't offered to somebody who doesn't use it: the usual reader reads all the same. */
  readonly error: string;
  /** Only another sign-in helps. */
  readonly needsSignIn: boolean;
}

const START: FreeReading = {
  isChecking: true,
  isSaved: false,
  isReady: false,
  isSelected: false,
  error: "",
  needsSignIn: false,
};

/** Whether the free reader could read recipe photos with this device's OpenRouter account, and whether it shall. */
export function useFreeRecipeReading() {
  const [reading, setReading] = useState(START);
  const change = (changes: Partial<FreeReading>) => setReading((before) => ({ ...before, ...changes }));
  const running = useRef<AbortController>(undefined);
  /** What was found ready needn't be asked again at each return to the page. */
  const confirmedId = useRef("");

  async function check({ afresh = false } = {}): Promise<void> {
    // Only the newest check may write state, so the one before is aborted first and stops at the
    // signal test below.
    running.current?.abort();
    const own = new AbortController();
    running.current = own;
    if (afresh) confirmedId.current = "";
    // Who comes back with a press on the button must find it enabled.
    change({ isChecking: confirmedId.current === "", error: "", needsSignIn: false });
    const found = await findReadiness(own.signal, confirmedId.current);
    // Nothing is reset here, since either a newer check has taken over or the component is gone.
    if (own.signal.aborted) return;
    // Empty after any failure, so the next check asks the service again.
    confirmedId.current = found.connectionId;
    change({ ...found.reading, isChecking: false });
  }

  async function choose(isWanted: boolean): Promise<void> {
    change({ error: "" });
    try {
      // Read before the key is resolved and compared again inside withStoredData: a connection
      // that changes in between makes the save fail, and the choice isn't tied to the wrong one.
      const fence = readConnectionFence();
      const connectionId = isWanted ? (await resolveRecipeConnectionKey())?.connectionId : "";
      // If the connection isn't the confirmed one, or there is none, nothing is saved and a fresh
      // check shows how things stand. Turning the reader off skips this test and needs no
      // connection.
      if (isWanted && connectionId !== confirmedId.current) return check({ afresh: true });
      await withStoredData(() => {
        if (readConnectionFence() !== fence) throw new Error("The connection has changed.");
        saveRecipeReaderChoice(isWanted ? "minimax" : "current", isWanted, connectionId);
      });
      change({ isSelected: isWanted });
    } catch {
      change({ error: "Your choice could not be saved. Please try again." });
    }
  }

  const checkAgain = useEffectEvent((options?: { afresh: boolean }) => void check(options));
  useEffect(() => {
    checkAgain();
    const onChoice = () => checkAgain();
    window.addEventListener(RECIPE_READER_CHANGE_EVENT, onChoice);
    // A changed connection drops the confirmed id, while a changed choice or a return to the page
    // keeps it and so spares the request.
    const unfollow = followOpenRouterConnection(() => checkAgain({ afresh: true }));
    const stopFollowing = followReturns(onChoice);
    return () => {
      running.current?.abort();
      window.removeEventListener(RECIPE_READER_CHANGE_EVENT, onChoice);
      unfollow();
      stopFollowing();
    };
  }, []);

  return { ...reading, check, choose };
}

interface Finding {
  /** The connection that is ready, or the empty text. */
  readonly connectionId: string;
  readonly reading: Partial<FreeReading>;
}

/**
 * Doesn't reject for a missing key or a failed test: both become a finding. An id is returned only
 * with isReady true, which is what lets the caller treat it as confirmed.
 */
async function findReadiness(signal: AbortSignal, confirmedId: string): Promise<Finding> {
  // An earlier key is tried only when no connection is found. If its check fails, the result is
  // the same as having none: not saved, and no error shown.
  const connection = await resolveRecipeConnectionKey()
    .then((found) => found ?? acceptEarlier(signal))
    .catch(() => null);
  if (!connection) return { connectionId: "", reading: { isSaved: false, isReady: false, isSelected: false } };
  const { key, connectionId } = connection;
  const choice = readRecipeReaderChoice();
  // Consent belongs to one connection, so a choice made under another id doesn't count as
  // selected.
  const isSelected = choice.reader === "minimax" && choice.miniMaxConsent.connectionId === connectionId;
  const found = { isSaved: true, isSelected };
  if (connectionId === confirmedId) return { connectionId, reading: { ...found, isReady: true } };
  try {
    await checkMiniMaxRecipeCredential(key, { signal, dependencies: { timeoutMs: LONGEST_CHECK_MS } });
    return { connectionId, reading: { ...found, isReady: true } };
  } catch (error) {
    // Errors of other kinds, such as a failed fetch, are reported as being offline.
    const code = error instanceof MiniMaxRecipeError ? error.code : "offline";
    const needsSignIn = code === "authentication";
    // A code with no sentence in ERRORS gives NOT_OFFERED to somebody who selected the reader, and
    // an empty text to others.
    const reason = ERRORS[code] ?? (isSelected ? NOT_OFFERED : "");
    return { connectionId: "", reading: { ...found, isReady: false, needsSignIn, error: reason } };
  }
}

/** A connection that an earlier version never checked. */
async function acceptEarlier(signal: AbortSignal) {
  const key = await readUncheckedKey();
  if (!key) return null;
  // A rejection here skips the acceptance below, so a key that fails its check stays unaccepted.
  await checkMiniMaxRecipeCredential(key, { signal, dependencies: { timeoutMs: LONGEST_CHECK_MS } });
  return acceptUncheckedKey(key);
}

const NOT_OFFERED = "The free photo reader isn't offered at the moment.";
const ERRORS: Readonly<Partial<Record<MiniMaxRecipeError["code"], string>>> = {
  offline: "Free recipe reading could not be checked. Check your internet connection, then try again.",
  authentication: "Please sign in to OpenRouter again.",
  limit: "Free reading is busy or your free allowance has been used. Please try again later.",
};
