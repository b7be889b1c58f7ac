/*
 * Holds the state of the Gemini dialog and the actions that change it. A code enters by typing,
 * pasting or a clipboard read, is checked for its form, and waits in state until connect sends it
 * through onConnect; the answer must then pass isConfirmed before the dialog closes. Permission
 * and the busy state gate these ways in through canPaste. Whatever fails leaves an empty box and a
 * message.
 */
import { useRef, useState } from "react";
import { getNativeShellMode } from "../../../../shell/native/shellMode";
import { UserAiError } from "../../../accounts/accountFailure";
import type { UserAiAccountsStatus } from "../../../accounts/accountStatus";
import { latestUserAiRetryTime } from "../../../accounts/accountTimes";
import { isGoogleKeyCode, NOT_GOOGLE_CODE_MESSAGE } from "./googleKeyCode";
import { GOOGLE_PAGES, placeGoogleWindow } from "./googlePages";

export type GeminiDialogStep = "google" | "paste" | "create";

export interface GeminiConnectionProps {
  /** Whether the app's server can keep accounts at all. */
  readonly supported: boolean;
  /** Saves the code and answers with the accounts as they are then. */
  readonly onConnect: (code: string) => Promise<UserAiAccountsStatus>;
  /**
   * Called before onClose, and only with a status that isConfirmed accepted.
   */
  readonly onConnected: (status: UserAiAccountsStatus) => void;
  readonly onClose: () => void;
}

interface Progress {
  readonly step: GeminiDialogStep;
  /** What stands in the box. It is gone as soon as it was sent, or may not be. */
  readonly code: string;
  readonly isAllowed: boolean;
  /**
   * Both values block pasting and changes of step, but only “checking” keeps the dialog from being
   * closed.
   */
  readonly busy: "" | "clipboard" | "checking";
  readonly status: string;
  readonly error: string;
  readonly panelWidth: number | undefined;
}

const START: Progress = {
  step: "google",
  code: "",
  isAllowed: false,
  busy: "",
  status: "",
  error: "",
  panelWidth: undefined,
};
const READY = "Code pasted. Click ENTER to finish.";
const BY_HAND = "Paste the code into the box yourself. On a phone, touch and hold the box, then choose Paste.";

export type GeminiConnection = ReturnType<typeof useGeminiConnection>;

/** From Google's page to a Gemini account that is saved. The code is shown to nobody and sent once. */
export function useGeminiConnection({ supported, onConnect, onConnected, onClose }: GeminiConnectionProps) {
  const [progress, setProgress] = useState(START);
  const [isAndroid] = useState(() => getNativeShellMode() === "android");
  /** A clipboard that answers late, after the user has chosen another way, changes nothing. */
  const attempt = useRef(0);
  const { code, isAllowed, busy } = progress;
  // Merges into the newest state, not the one of the render that made this function, so an answer
  // that comes after an await doesn't undo changes made meanwhile.
  const change = (changes: Partial<Progress>) => setProgress((before) => ({ ...before, ...changes }));
  const canPaste = supported && isAllowed && !busy;

  // A new step starts without code or permission, so both must be given again. panelWidth is left
  // as it was, which is why openGoogle sets it separately.
  function goTo(step: GeminiDialogStep): void {
    if (busy) return;
    change({ step, code: "", isAllowed: false, status: "", error: "" });
  }

  function openGoogle(): void {
    if (busy) return;
    const { panelWidth, features } = placeGoogleWindow(window);
    goTo("paste");
    change({ panelWidth });
    try {
      // With noopener among the features, window.open returns null even on success, so the result
      // can't tell whether a window appeared. Only a thrown error leads to the message below.
      window.open(GOOGLE_PAGES.keys, "_blank", features);
    } catch {
      change({
        status: "Google could not open. Choose ‘Google did not open?’ below, then ‘Open Google in a tab’.",
      });
    }
  }

  // Taking the permission back also empties the box, so no code is held without consent.
  function allow(isWanted: boolean): void {
    if (busy) return;
    const next = isAndroid ? "Paste into the code box, then tap ENTER." : "Click Paste code to fill the box.";
    change(isWanted ? { isAllowed: true, status: next, error: "" } : { isAllowed: false, ...EMPTY });
  }

  // Keeps text that is no code yet, since a user may still be typing; only the READY message waits
  // for a full match.
  function type(text: string): void {
    if (canPaste) change({ code: text, status: isGoogleKeyCode(text) ? READY : "", error: "" });
  }

  /** Nobody can mend a text that they don't see: one that is no code doesn't stay. */
  function paste(text: string): void {
    if (!canPaste) return;
    if (isGoogleKeyCode(text)) type(text.trim());
    else change({ ...EMPTY, error: NOT_GOOGLE_CODE_MESSAGE });
  }

  async function readClipboard(): Promise<void> {
    if (!canPaste) return;
    if (!navigator.clipboard?.readText) return change({ ...EMPTY, status: BY_HAND });
    // Numbers this reading. pasteByHand raises the counter, so a reading still under way finds
    // another number when it ends and drops its result.
    const own = ++attempt.current;
    change({
      ...EMPTY,
      busy: "clipboard",
      status: "Your browser may ask for permission to paste. The instruction above shows what to choose.",
    });
    const read = await navigator.clipboard.readText().then(
      (text) => judgeCopied(text.trim()),
      () => ({ status: `Automatic Paste is unavailable here. ${BY_HAND}` }),
    );
    if (own === attempt.current) change({ ...read, busy: "" });
  }

  function pasteByHand(): void {
    attempt.current += 1;
    change({
      ...EMPTY,
      busy: "",
      status: "Paste into the box below. This does not need the browser's clipboard permission.",
    });
  }

  async function connect(): Promise<void> {
    if (!canPaste) return;
    // Kept in a local constant because the state is emptied before the answer comes, while the
    // call and the masking of errors still need the code.
    const sent = code.trim();
    if (!isGoogleKeyCode(sent)) return change({ ...EMPTY, error: NOT_GOOGLE_CODE_MESSAGE });
    change({
      ...EMPTY,
      isAllowed: false,
      busy: "checking",
      status: "Please wait — checking your Gemini connection. This does not read a recipe.",
    });
    try {
      const status = await onConnect(sent);
      if (isConfirmed(status)) {
        onConnected(status);
        return onClose();
      }
      change({ ...EMPTY, busy: "", error: UNCONFIRMED });
    } catch (error) {
      const message = error instanceof UserAiError ? error.message : UNCHECKED;
      // An error text may quote the code, so each occurrence is replaced before it reaches the
      // screen.
      change({ ...EMPTY, busy: "", error: message.replaceAll(sent, "[code from Google]") });
    }
  }

  return {
    ...progress,
    supported,
    isAndroid,
    isReady: isGoogleKeyCode(code),
    canPaste,
    goTo,
    openGoogle,
    allow,
    type,
    paste,
    readClipboard,
    pasteByHand,
    connect,
    // While the code is being checked, closing is ignored, so the answer still finds the dialog
    // there.
    close() {
      if (busy !== "checking") onClose();
    },
  };
}

/**
 * Spread first where a message follows, so that the later status or error replaces the blank one.
 */
const EMPTY = { code: "", status: "", error: "" } as const;
const UNCONFIRMED =
  "Provendi could not confirm this Gemini connection. Paste your code again, or choose Cancel and ask for help.";
const UNCHECKED = "The connection could not be checked. Check that you are online, then paste the code again.";

/**
 * Gives the changes for the state and doesn't set them, so that readClipboard can still discard
 * them. Empty text gets a message of its own.
 */
function judgeCopied(text: string): Partial<Progress> {
  if (isGoogleKeyCode(text)) return { code: text, status: READY };
  const nothing = "No copied text was found. Copy the code on Google's page again, then choose Paste code here.";
  return { status: text ? NOT_GOOGLE_CODE_MESSAGE : nothing };
}

/**
 * Saving alone isn't enough: one Gemini account must meet all the conditions at once. No retry
 * time counts as 0 and passes, while one still in the future means refusal.
 */
function isConfirmed({ supported, accounts }: UserAiAccountsStatus): boolean {
  return (
    supported &&
    accounts.some(
      (account) =>
        account.provider === "gemini" &&
        account.connected &&
        account.canRead &&
        account.allowApiUsage &&
        account.models.length > 0 &&
        !account.lastError &&
        (latestUserAiRetryTime(account) ?? 0) <= Date.now(),
    )
  );
}
