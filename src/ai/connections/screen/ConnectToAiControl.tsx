import { useEffect, useEffectEvent, useState } from "react";
import { useStore } from "zustand";
import { createStore } from "zustand/vanilla";
import { messageOf } from "../../../base/errors";
import { Notice, PrimaryButton } from "../../../shell/ui";
import { assertDataEpochCurrent, readDataEpoch } from "../../../storage/dataEpoch";
import { readOpenRouterConnection } from "../connection";
import { AI_CONNECTION_EVENT, AI_DISCONNECTION_EVENT } from "../connectionState";
import {
  buildCaptureResumeUrl,
  type CaptureKind,
  clearCaptureContinuation,
  resolveCaptureContinuationScreen,
  saveCaptureContinuation,
} from "../continuation";
import { forgetRefusedConnection, hasUntriedConnection, keepRefusedConnection } from "../refusedConnection";
import { startOpenRouterSignIn } from "../signIn";
import { followTaskConnection, type TaskConnectionEvent, type TaskNeeds, UNKNOWN_CONNECTION } from "../taskConnection";

type ConnectToAiControlProps = TaskNeeds & {
  /** The capture to come back to. */
  taskId?: string;
  kind: CaptureKind;
  /** AI can be used from here on. */
  onConnected?: () => void;
  /** Keeps the form around it, touched or not, before the sign-in takes its page. What it throws is shown, and nothing opens. */
  onLeave?: () => Promise<unknown>;
  actionLabel?: string;
};

/** Leads to the AI sign-in and back to the capture that waits for it. */
export function ConnectToAiControl(props: ConnectToAiControlProps) {
  const { taskId, kind, onConnected, onLeave, actionLabel, ...needs } = props;
  const { reconnect, explicitChoice } = needs;
  const [connection] = useState(() => createStore(() => UNKNOWN_CONNECTION));
  const { status, message } = useStore(connection);

  const send = useEffectEvent((event: TaskConnectionEvent) => {
    const { state, todo } = followTaskConnection(connection.getState(), event, needs);
    connection.setState(state);
    for (const task of todo) tasks[task]();
  });

  const tasks = {
    async check() {
      const { turn } = connection.getState();
      const isSaved = await readOpenRouterConnection().then(
        (saved) => saved !== null,
        () => undefined,
      );
      send({ type: "checked", turn, isSaved });
    },
    async open() {
      const { turn } = connection.getState();
      try {
        assertDataEpochCurrent(readDataEpoch());
        await onLeave?.();
        const screen = resolveCaptureContinuationScreen(kind);
        if (taskId) saveCaptureContinuation({ taskId, kind, screen });
        if (taskId && reconnect) keepRefusedConnection(taskId);
        const { pathname, search } = location;
        await startOpenRouterSignIn(taskId ? buildCaptureResumeUrl(pathname, search, screen) : pathname + search);
      } catch (error) {
        const message = messageOf(error, "The AI connection could not be opened. Your saved photos are kept.");
        send({ type: "opening-failed", turn, message });
      }
    },
    forget() {
      if (taskId) clearCaptureContinuation();
    },
    "go-on"() {
      forgetRefusedConnection();
      onConnected?.();
    },
  };

  const begin = useEffectEvent((isRefused = false) => {
    if (!isRefused) return send({ type: "check-due" });
    const isUntried = taskId && onConnected && hasUntriedConnection(taskId);
    send({ type: isUntried ? "connection-announced" : "connection-refused" });
  });
  useEffect(() => begin(reconnect), [reconnect]);
  useEffect(() => {
    const listening = new AbortController();
    const listen = (name: string, type: "check-due" | "connection-announced") =>
      window.addEventListener(name, () => send({ type }), { signal: listening.signal });
    listen("focus", "check-due");
    listen(AI_DISCONNECTION_EVENT, "check-due");
    listen(AI_CONNECTION_EVENT, "connection-announced");
    // A page that has just been loaded says that it is shown, too.
    const noteReturn = ({ persisted }: PageTransitionEvent) => persisted && send({ type: "page-shown-again" });
    window.addEventListener("pageshow", noteReturn, { signal: listening.signal });
    return () => {
      listening.abort();
      send({ type: "closed" });
    };
  }, []);

  if (status === "connected" && !explicitChoice) return <p role="status">Automatic AI connected.</p>;
  return (
    <>
      <PrimaryButton
        loading={status !== "connected" && status !== "disconnected"}
        loadingLabel={status === "checking" ? "Checking AI connection…" : "Opening AI connection…"}
        onClick={() => send({ type: "pressed" })}
      >
        {actionLabel ?? (explicitChoice ? "Connect to AI Now" : "Connect to AI")}
      </PrimaryButton>
      {message && <Notice tone="danger">{message}</Notice>}
    </>
  );
}
