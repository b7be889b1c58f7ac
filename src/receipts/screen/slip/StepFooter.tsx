import { createContext, type ReactNode, useContext } from "react";
import { createPortal } from "react-dom";

/** Where the dialog of a till slip has its buttons. */
export const FooterPlaceContext = createContext<HTMLElement | null>(null);

/** The buttons of one step. The dialog around them stays the same one from step to step. */
export function StepFooter({ children }: { children: ReactNode }) {
  const place = useContext(FooterPlaceContext);
  return place && createPortal(children, place);
}
