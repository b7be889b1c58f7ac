import { createStore } from "zustand/vanilla";

/** How the Google photo reader is, while it is the chosen one. */
export const driveReaderMark = createStore<{
  readonly state: "connected" | "checking" | "disconnected";
  readonly message: string;
} | null>(() => null);
