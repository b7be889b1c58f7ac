type Lock = (this: unknown, orientation: "any") => unknown;

interface TurningScreen {
  readonly orientation?: { lock?: Lock; unlock?: () => void };
  // The names that the lock had before it became a standard.
  readonly lockOrientation?: Lock;
  readonly mozLockOrientation?: Lock;
  readonly msLockOrientation?: Lock;
}

/** Leaves the installed app free to turn with its device, whatever locked it before. */
export function startInstalledAppOrientation(): () => void {
  const stop = new AbortController();
  const free = () => void freeOrientation(window.screen as TurningScreen);
  const freeWhenVisible = () => {
    if (document.visibilityState === "visible") free();
  };
  window.addEventListener("pageshow", free, { signal: stop.signal });
  document.addEventListener("visibilitychange", freeWhenVisible, { signal: stop.signal });
  free();
  return () => stop.abort();
}

export async function freeOrientation(screen: TurningScreen): Promise<void> {
  const { orientation } = screen;
  try {
    if (orientation?.lock) {
      await orientation.lock("any");
      return;
    }
  } catch {
    // Most browsers allow a lock to installed apps only.
  }
  try {
    const lock = screen.lockOrientation ?? screen.mozLockOrientation ?? screen.msLockOrientation;
    if (lock && lock.call(screen, "any") !== false) return;
  } catch {
    // As above.
  }
  try {
    orientation?.unlock?.();
  } catch {
    // Nothing more can be done, and nothing depends on it.
  }
}
