const LONGEST_WAIT_MS = 1500;
const WITHOUT_IDLE_CALLBACK_MS = 80;

/** Runs work once the next frame is drawn and the page has a moment. Returns the function that calls it off. */
export function runWhenIdle(work: () => void): () => void {
  let callOff = () => {};
  const frame = requestAnimationFrame(() => {
    if (typeof requestIdleCallback === "function") {
      const idle = requestIdleCallback(work, { timeout: LONGEST_WAIT_MS });
      callOff = () => cancelIdleCallback(idle);
    } else {
      const timer = setTimeout(work, WITHOUT_IDLE_CALLBACK_MS);
      callOff = () => clearTimeout(timer);
    }
  });
  return () => {
    cancelAnimationFrame(frame);
    callOff();
  };
}

/** Runs work right after the next frame is drawn. Returns the function that calls it off. */
export function runAfterDrawing(work: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(work);
  });
  return () => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  };
}
