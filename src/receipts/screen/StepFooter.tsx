import { createContext, type ReactNode, useContext, useEffect, useState } from "react";
import { createPortal } from "react-dom";

/** Where a dialog that goes from step to step has its buttons. */
export const FooterPlaceContext = createContext<HTMLElement | null>(null);

/** The buttons of one step. The dialog around them stays the same one from step to step. */
export function StepFooter({ children }: { children: ReactNode }) {
  const place = useContext(FooterPlaceContext);
  const [isFirst] = useState(place === null);
  // The focus goes with the button that led here. In the dialog, the keys go on from there.
  useEffect(() => {
    if (isFirst || document.activeElement !== document.body) return;
    place?.closest<HTMLElement>("[role=dialog]")?.focus({ preventScroll: true });
  }, [isFirst, place]);
  return place && createPortal(children, place);
}
