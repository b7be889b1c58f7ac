/** Whether the photo of a barcode is taken by hand or by itself once the camera is held still. */
export type BarcodeCaptureMode = "manual" | "steady";

export function normalizeBarcodeCaptureMode(value: unknown): BarcodeCaptureMode {
  return value === "steady" ? "steady" : "manual";
}
