import { useCallback, useInsertionEffect, useRef } from "react";
import { liftCover } from "./cover";

/**
 * Who had the focus before a panel appeared, asked in its first effect. An element with autofocus inside the panel
 * takes the focus before that effect runs, so the earlier one is remembered.
 */
export function useFocusBefore(active: boolean): (panel: HTMLElement | null) => Element | null {
  const before = useRef<Element>(null);
  useInsertionEffect(() => {
    if (!active) return;
    before.current = document.activeElement;
    // The panel may stand in what another one covers, where nothing could take the focus.
    liftCover();
  }, [active]);
  return useCallback(
    (panel) => (panel?.contains(document.activeElement) ? before.current : document.activeElement),
    [],
  );
}
