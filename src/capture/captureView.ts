import type { KeptValue } from "../shell/kept";

/** What is open of the captures that this device keeps. */
export type CaptureView =
  | { readonly kind: "history" }
  | {
      readonly kind: "recipe";
      readonly captureId: string;
      /** Where its way back leads. */
      readonly origin?: "history" | "scan";
    }
  /** A saved scan with its photos. */
  | { readonly kind: "shared"; readonly scanId: string; readonly origin?: "inbox" }
  /** A scanned package on its way into the pantry. */
  | { readonly kind: "product"; readonly groupId: string; readonly origin?: "inbox" }
  /** One that is there already. */
  | { readonly kind: "stocked"; readonly tripId: string }
  /** A till slip, wherever it was left. */
  | { readonly kind: "slip"; readonly tripId: string; readonly origin?: "scan" | "inbox" }
  /** What became of a capture that a sign-in was to come back to. */
  | { readonly kind: "notice"; readonly message: string };

/** What the camera is pointed at. */
export type ScannedKind = "product" | "recipe" | "receipt";

/** The same over a screen, where something can also be photographed. */
export type OpenCapture =
  | CaptureView
  | {
      readonly kind: "scan";
      readonly scanned: ScannedKind;
      readonly bookId?: string | undefined;
      /** Where the till slip is from. */
      readonly shop?: { readonly id: string; readonly name: string } | undefined;
    };

export const openCapture: KeptValue<OpenCapture | null> = { initial: null, resetBy: "any" };
