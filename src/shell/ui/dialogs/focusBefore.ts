import { useCallback, useInsertionEffect, useRef } from "react";

/**
 * Who had the focus before a panel appeared, asked in its first effect. An element with autofocus inside the panel
 * takes the focus before that effect runs, so the earlier one is remembered.
 */
export function useFocusBefore(active: boolean): (panel: HTMLElement | null) => Element | null {
  const before = useRef<Element>(null);
  useInsertionEffect(() => {
    if (active) before.current = document.activeElement;
  }, [active]);
  return useCallback(
    (panel) => (panel?.contains(document.activeElement) ? before.current : document.activeElement),
    [],
  );
}
