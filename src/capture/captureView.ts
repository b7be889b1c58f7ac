import type { KeptValue } from "../shell/kept";

/** What is open of the captures, over the screen. */
export type CaptureView =
  | { readonly kind: "history" }
  | { readonly kind: "recipe"; readonly captureId: string; readonly isFromHistory: boolean }
  /** What became of a capture that a sign-in was to come back to. */
  | { readonly kind: "notice"; readonly message: string };

export const captureView: KeptValue<CaptureView | null> = { initial: null, resetBy: "any" };
