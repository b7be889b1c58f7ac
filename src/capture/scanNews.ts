import type { KeptValue } from "../shell/kept";
import type { CaptureView } from "./captureView";

/** What has become of a scan while its user was elsewhere. */
export interface ScanNews {
  readonly text: string;
  readonly view: Extract<CaptureView, { kind: "recipe" }>;
}

export const scanNews: KeptValue<ScanNews | null> = { initial: null };
