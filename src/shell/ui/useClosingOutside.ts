import { useEffect, useEffectEvent } from "react";

/**
 * A press anywhere else closes a panel that stands in the page, except on its opener, which opens and closes it by
 * itself. Without `onClose` nothing does.
 */
export function useClosingOutside(
  panel: { readonly current: HTMLElement | null },
  onClose: (() => void) | undefined,
  opener?: string,
): void {
  const closeFrom = useEffectEvent((target: EventTarget | null) => {
    if (!(target instanceof Element) || panel.current?.contains(target)) return;
    if (!opener || !target.closest(opener)) onClose?.();
  });
  useEffect(() => {
    // Closed any earlier than by the click, the panel would take what is being pressed out from under the finger. Heard
    // any later, the click that ends a dialog would seem to fall outside the panel.
    const hear = (event: MouseEvent) => closeFrom(event.target);
    document.addEventListener("click", hear, { capture: true });
    return () => document.removeEventListener("click", hear, { capture: true });
  }, []);
}
