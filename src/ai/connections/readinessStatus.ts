import { createStore } from "zustand/vanilla";

/** Whether AI work can start now. */
export type AiReadinessStatus =
  | "checking"
  | "connected"
  | "offline"
  /** Nothing is connected. */
  | "setup-required"
  /** OpenRouter refuses the key: the user has to sign in again. */
  | "reconnect-required"
  /** It couldn't be checked. That is tried again by itself. */
  | "unavailable";

/** What the readiness monitor knows. The monitor comes once the page is idle; until then it is being checked. */
export const aiReadiness = createStore<{ readonly status: AiReadinessStatus }>(() => ({ status: "checking" }));
