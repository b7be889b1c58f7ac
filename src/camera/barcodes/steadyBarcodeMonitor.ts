import {
  type BarcodePreviewSample,
  type FrameTimes,
  MAX_BARCODE_SAMPLE_GAP_MS,
  SteadyBarcodeGate,
} from "./steadyBarcodeGate";
import type { BarcodeRegion } from "./stillness";

/** The latest frame of the camera's preview. */
export interface BarcodePreviewFrame extends Pick<FrameTimes, "mediaTime"> {
  /** How a region looks in it. */
  readonly inspect: (region: BarcodeRegion) => Pick<BarcodePreviewSample, "pixels" | "clear"> | undefined;
  /** The barcode that it shows. */
  readonly decode: () => Promise<BarcodePreviewSample | undefined>;
}

export interface SteadyBarcodeStatus {
  readonly phase: "searching" | "holding" | "capturing" | "captured" | "paused";
  readonly heldMs: number;
  readonly message: string;
}

interface SteadyBarcodeMonitorOptions {
  /** Nothing while there is no frame. Fails where the browser can't tell new frames from old ones. */
  readonly frame: () => BarcodePreviewFrame | undefined;
  /** Takes the photo and says whether it was handed over. */
  readonly capture: () => Promise<boolean>;
  readonly isVisible: () => boolean;
  readonly onStatus: (status: SteadyBarcodeStatus) => void;
}

export interface SteadyBarcodeMonitor {
  /** What was held counts no more. After a failure it looks again, after its photo never. */
  reset(): void;
  cancel(): void;
}

/** The photo comes on the third flash. */
const HOLD_MS = 2000;
const BARCODE_PREVIEW_INTERVAL_MS = 250;

/** Takes the photo of a barcode by itself, once the same one has been held still. It begins to look at once. */
export function startSteadyBarcodeMonitor(options: SteadyBarcodeMonitorOptions): SteadyBarcodeMonitor {
  const { frame, capture, isVisible, onStatus } = options;
  const gate = new SteadyBarcodeGate();
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** Whatever belongs to an earlier run says nothing any more. */
  let run = new AbortController();
  let isFinished = false;

  const begin = () => {
    end();
    gate.reset();
    run = new AbortController();
    scheduleNext(run.signal);
  };
  const end = () => {
    run.abort();
    clearTimeout(timer);
  };

  /** The time runs from the end of a sample, however long that took: two never overlap. */
  const scheduleNext = (signal: AbortSignal) => {
    timer = setTimeout(async () => {
      const status = await takeSample(signal).catch(() => UNAVAILABLE);
      if (signal.aborted) return;
      isFinished ||= status === CAPTURED;
      onStatus(status);
      if (status !== SEARCHING && status.phase !== "holding" && status !== HIDDEN) return;
      if (status.phase !== "holding") gate.reset();
      scheduleNext(signal);
    }, BARCODE_PREVIEW_INTERVAL_MS);
  };

  const takeSample = async (signal: AbortSignal): Promise<SteadyBarcodeStatus> => {
    if (!isVisible()) return HIDDEN;
    const time = performance.now();
    const shown = frame();
    const sample = await shown?.decode();
    if (!isVisible()) return HIDDEN;
    if (!shown || signal.aborted || performance.now() - time > MAX_BARCODE_SAMPLE_GAP_MS) return SEARCHING;
    const { heldMs, code } = gate.observe(sample, { time, mediaTime: shown.mediaTime });
    if (!sample || !code) return SEARCHING;
    if (heldMs < HOLD_MS) return describeHold(heldMs);

    const fresh = frame();
    const look = fresh?.inspect(sample.region);
    const times = { time: performance.now(), mediaTime: fresh?.mediaTime ?? 0 };
    if (!look || !gate.confirm({ ...sample, ...look }, times)) return SEARCHING;
    onStatus(CAPTURING);
    return (await capture()) ? CAPTURED : REFUSED;
  };

  onStatus(SEARCHING);
  begin();
  return {
    reset() {
      if (!isFinished) begin();
    },
    cancel() {
      isFinished = true;
      end();
    },
  };
}

const pause = (message: string): SteadyBarcodeStatus => ({ phase: "paused", heldMs: 0, message });

const SEARCHING: SteadyBarcodeStatus = {
  phase: "searching",
  heldMs: 0,
  message: "Waiting for a clear, steady barcode. You can also tap Capture photo.",
};
const CAPTURING: SteadyBarcodeStatus = {
  phase: "capturing",
  heldMs: HOLD_MS,
  message: "Flash 3 of 3 — capturing barcode photo…",
};
const CAPTURED: SteadyBarcodeStatus = { phase: "captured", heldMs: HOLD_MS, message: "Barcode photo captured." };
const REFUSED = pause("Automatic capture paused. Tap Capture photo to retry, or restart the camera.");
const HIDDEN = pause("Automatic capture paused while the camera is not visible.");
export const UNAVAILABLE = pause("Automatic capture is unavailable. Tap Capture photo, or restart the camera.");

function describeHold(heldMs: number): SteadyBarcodeStatus {
  const flash = heldMs < 1000 ? 1 : 2;
  return { phase: "holding", heldMs, message: `Keep camera steady — flash ${flash} of 3. Photo on third flash.` };
}
