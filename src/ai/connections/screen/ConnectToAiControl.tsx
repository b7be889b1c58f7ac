import { useEffect, useEffectEvent, useRef, useState } from "react";
import { messageOf } from "../../../base/errors";
import {
  buildCaptureResumeUrl,
  type CaptureKind,
  clearCaptureContinuation,
  resolveCaptureContinuationScreen,
  saveCaptureContinuation,
} from "../../../capture/continuation";
import { Notice, PrimaryButton } from "../../../shell/ui";
import { assertDataEpochCurrent, readDataEpoch } from "../../../storage/dataEpoch";
import { readOpenRouterConnection } from "../connection";
import { AI_CONNECTION_EVENT, AI_DISCONNECTION_EVENT } from "../connectionState";
import { startOpenRouterSignIn } from "../signIn";

type ConnectToAiControlProps = {
  /** The capture to come back to. */
  taskId?: string;
  kind: CaptureKind;
  /** AI can be used from here on. */
  onConnected?: () => void;
  /** OpenRouter has refused the key of this device, so that only a new one counts. */
  reconnect?: boolean;
  /** Nothing begins before the user presses the button, not even where AI is connected. */
  explicitChoice?: boolean;
  actionLabel?: string;
};

type Status = "checking" | "connected" | "disconnected" | "connecting";

/** Leads to the AI sign-in and back to the capture that waits for it. */
export function ConnectToAiControl({ taskId, kind, explicitChoice, actionLabel, ...props }: ConnectToAiControlProps) {
  const { onConnected, reconnect } = props;
  const [status, setStatus] = useState<Status>("checking");
  const [message, setMessage] = useState("");
  /** What was asked last counts: later checks and presses drop the answers of earlier ones. */
  const latest = useRef(0);
  const isOpening = useRef(false);
  const wasPressed = useRef(false);
  const wasUsable = useRef(false);

  const forgetTask = () => {
    if (taskId) clearCaptureContinuation();
  };

  const check = useEffectEvent(async (cause?: "connection" | "return") => {
    if (isOpening.current && !cause) return;
    const own = ++latest.current;
    try {
      const isSaved = (await readOpenRouterConnection()) !== null;
      if (own !== latest.current) return;
      const isUsable = isSaved && (!reconnect || cause === "connection" || wasUsable.current);
      if (isOpening.current) forgetTask();
      isOpening.current = false;
      setStatus(isUsable ? "connected" : "disconnected");
      setMessage("");
      const isNew = isUsable && !wasUsable.current;
      wasUsable.current = isUsable;
      if (!isNew || (explicitChoice && !wasPressed.current)) return;
      wasPressed.current = false;
      onConnected?.();
    } catch {
      if (own !== latest.current) return;
      isOpening.current = false;
      setStatus("disconnected");
      setMessage("The AI connection could not be checked. Try connecting again. Your saved photos are kept.");
    }
  });

  useEffect(() => {
    const listening = new AbortController();
    const listen = (name: string, cause?: "connection" | "return") =>
      window.addEventListener(name, () => check(cause), { signal: listening.signal });
    listen("focus");
    listen(AI_DISCONNECTION_EVENT);
    listen(AI_CONNECTION_EVENT, "connection");
    listen("pageshow", "return");
    void check();
    return () => {
      listening.abort();
      latest.current = Number.POSITIVE_INFINITY;
    };
  }, []);

  const connect = async () => {
    if (isOpening.current || status === "checking") return;
    if (status === "connected") return onConnected?.();
    isOpening.current = true;
    wasPressed.current = true;
    const own = ++latest.current;
    setStatus("connecting");
    setMessage("");
    try {
      const epoch = readDataEpoch();
      assertDataEpochCurrent(epoch);
      const screen = resolveCaptureContinuationScreen(kind);
      if (taskId) saveCaptureContinuation({ taskId, kind, screen });
      const { pathname, search } = location;
      await startOpenRouterSignIn(taskId ? buildCaptureResumeUrl(pathname, search, screen) : pathname + search);
    } catch (error) {
      forgetTask();
      if (own !== latest.current) return;
      isOpening.current = false;
      wasPressed.current = false;
      setStatus("disconnected");
      setMessage(messageOf(error, "The AI connection could not be opened. Your saved photos are kept."));
    }
  };

  if (status === "connected" && !explicitChoice) return <p role="status">Automatic AI connected.</p>;
  return (
    <>
      <PrimaryButton
        loading={status === "checking" || status === "connecting"}
        loadingLabel={status === "checking" ? "Checking AI connection…" : "Opening AI connection…"}
        onClick={connect}
      >
        {actionLabel ?? (explicitChoice ? "Connect to AI Now" : "Connect to AI")}
      </PrimaryButton>
      {message && <Notice tone="danger">{message}</Notice>}
    </>
  );
}
