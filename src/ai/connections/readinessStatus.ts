import { createStore } from "zustand/vanilla";

/** Whether AI work can start now. */
export type AiReadinessStatus =
  | "checking"
  | "connected"
  | "offline"
  /** Nothing is connected. */
  | "setup-required"
  /** A provider refuses the account: the user has to sign in again. */
  | "reconnect-required"
  /** It couldn't be checked. That is tried again by itself. */
  | "unavailable";

/** A provider of its own may also have used up what it allows for now. */
export type ProviderReadiness = AiReadinessStatus | "limited";

interface AiReadiness {
  /** Whether anything can read. */
  readonly status: AiReadinessStatus;
  /** Whether an account of the user's own can, other than OpenRouter's. */
  readonly accounts: ProviderReadiness;
  readonly gemini: ProviderReadiness;
  readonly openrouter: AiReadinessStatus;
}

/** What the readiness monitor knows. The monitor comes once the page is idle; until then all is being checked. */
export const aiReadiness = createStore<AiReadiness>(() => ({
  status: "checking",
  accounts: "checking",
  gemini: "checking",
  openrouter: "checking",
}));
