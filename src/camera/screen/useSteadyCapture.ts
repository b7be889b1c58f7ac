import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import { createBarcodeCameraPreview } from "../barcodes/cameraPreview";
import { type SteadyBarcodeStatus, startSteadyBarcodeMonitor } from "../barcodes/steadyBarcodeMonitor";

const AT_FIRST: SteadyBarcodeStatus = {
  phase: "searching",
  heldMs: 0,
  message: "Point the camera at the barcode. You can also tap Capture photo.",
};

/** Has a barcode photographed by itself, once for each start of the camera. */
export function useSteadyCapture(
  preview: RefObject<HTMLVideoElement | null>,
  /** The preview shows what a photo would. */
  isLive: boolean,
  /** Takes the photo and says whether it was handed over. */
  capture: () => Promise<boolean>,
) {
  const [status, setStatus] = useState(AT_FIRST);
  const [isStopped, setStopped] = useState(false);
  const takePhoto = useEffectEvent(capture);
  const isWatching = isLive && !isStopped;

  useEffect(() => {
    const video = preview.current;
    if (!isWatching || !video) return;
    const frames = createBarcodeCameraPreview(video);
    const monitor = startSteadyBarcodeMonitor({
      frame: frames.frame,
      capture: () => takePhoto(),
      isVisible: () => document.visibilityState === "visible",
      onStatus(next) {
        setStatus(next);
        if (next.phase === "captured") setStopped(true);
      },
    });
    const restart = () => monitor.reset();
    const { mediaDevices } = navigator;
    mediaDevices?.addEventListener("devicechange", restart);
    document.addEventListener("visibilitychange", restart);
    return () => {
      mediaDevices?.removeEventListener("devicechange", restart);
      document.removeEventListener("visibilitychange", restart);
      monitor.cancel();
      frames.dispose();
    };
  }, [isWatching, preview]);

  return {
    status,
    /** The user takes the photo: nothing happens by itself until the camera starts again. */
    stop(message: string) {
      setStopped(true);
      setStatus({ phase: "paused", heldMs: 0, message });
    },
    restart() {
      setStopped(false);
      setStatus(AT_FIRST);
    },
  };
}
