let layers = 0;
let watcher: CloseWatcher | undefined;

/**
 * The device's own way back, such as Android's Back, does what Escape does while anything lies over the page: it closes
 * the top layer in place of leaving the screen. Returns the function that ends this for one layer.
 */
export function closeByWayBack(): () => void {
  layers += 1;
  watch();
  return () => {
    layers -= 1;
    if (layers > 0) return;
    watcher?.destroy();
    watcher = undefined;
  };
}

function watch(): void {
  if (watcher || typeof CloseWatcher === "undefined") return;
  watcher = new CloseWatcher();
  watcher.onclose = () => {
    // A watcher hears one request. Most layers have closed by the next one, but some ask or refuse.
    watcher = undefined;
    watch();
    closeTopLayer();
  };
}

function closeTopLayer(): void {
  const press = new KeyboardEvent("keydown", { key: "Escape", bubbles: true, cancelable: true });
  (document.activeElement ?? document.body).dispatchEvent(press);
}

/**
 * Where what is typed in a dialog would go with the screen, the dialog is asked to close, which asks the user. Says
 * whether it would. A screen that stays mounted keeps its dialogs.
 */
export function asksBeforeLeaving(): boolean {
  const dialogs = [...document.querySelectorAll<HTMLElement>("[data-pv-dialog-unsaved]")];
  const unsaved = dialogs.filter((dialog) => !dialog.closest("[data-pv-lasting-screen]"));
  // Another press on Back doesn't put the question away.
  const isAsked = unsaved.some((dialog) => dialog.dataset.pvDialogUnsaved === "asked");
  if (unsaved.length > 0 && !isAsked) closeTopLayer();
  return unsaved.length > 0;
}
