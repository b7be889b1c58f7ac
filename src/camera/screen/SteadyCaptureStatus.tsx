import type { SteadyBarcodeStatus } from "../barcodes/steadyBarcodeMonitor";

/** What the camera sees of a barcode. While one is held, a dot flashes with each second. */
export function SteadyCaptureStatus({ phase, heldMs, message }: SteadyBarcodeStatus) {
  const hasDot = phase === "holding" || phase === "capturing" || phase === "captured";
  const isDim = phase === "holding" && heldMs % 1000 >= 500;
  return (
    <p className="pv-steady" role="status" aria-label="Automatic barcode capture">
      {hasDot && <span className="pv-steady-dot" data-dim={isDim || undefined} aria-hidden="true" />}
      {message}
    </p>
  );
}
