const LEADS_ON = /^(Tab|Arrow)/;

/**
 * Browsers frame whatever a page gives the focus to until somebody has pressed something, and then go on with it. On a
 * phone that frames a dialog's first button for people who never use a key, so they see none until they do.
 */
export function followTouch(): () => void {
  const root = document.documentElement;
  const set = (isByTouch: boolean) => root.toggleAttribute("data-by-touch", isByTouch);
  set(matchMedia("(pointer: coarse)").matches);
  const stop = new AbortController();
  const options = { capture: true, signal: stop.signal };
  document.addEventListener("pointerdown", ({ pointerType }) => set(pointerType === "touch"), options);
  document.addEventListener("keydown", ({ key }) => LEADS_ON.test(key) && set(false), options);
  return () => stop.abort();
}
