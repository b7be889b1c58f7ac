import { createStore } from "zustand/vanilla";

export const CONNECT_STEPS = ["searching", "confirming", "connecting", "syncing"] as const;

/** How far the connection with another device has come. It lives as long as the window. */
export interface ConnectStatus {
  readonly stage: "idle" | (typeof CONNECT_STEPS)[number] | "connected" | "error";
  readonly message: string;
}

export const connectStatus = createStore<ConnectStatus>(() => ({ stage: "idle", message: "" }));

const LONGEST_SILENCE_MS = 60_000;
const LONGEST_MESSAGE = 240;
const SILENT =
  "This is taking longer than expected. Keep both apps open on the same home Wi-Fi, then retry. Your saved kitchen is kept.";

let silence: ReturnType<typeof setTimeout> | undefined;

export function setConnectStatus(stage: ConnectStatus["stage"], message = ""): void {
  clearTimeout(silence);
  if (isConnecting(stage)) silence = setTimeout(() => setConnectStatus("error", SILENT), LONGEST_SILENCE_MS);
  connectStatus.setState({ stage, message: message.slice(0, LONGEST_MESSAGE) }, true);
}

export function isConnecting(stage: ConnectStatus["stage"]): boolean {
  return CONNECT_STEPS.some((step) => step === stage);
}
