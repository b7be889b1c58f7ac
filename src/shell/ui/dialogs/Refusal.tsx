import { createContext, type ReactNode, useContext, useEffect } from "react";
import { createPortal } from "react-dom";
import { Notice } from "../Notice";

/** Where the dialog around it says what was refused. */
export const RefusalPlaceContext = createContext<HTMLElement | null>(null);

const AT_FAULT = '[aria-invalid="true"]:enabled, [data-unanswered] button:enabled';

/**
 * Why a form wasn't saved. In a dialog it stands directly above the buttons, wherever the form puts it, and the field that
 * is marked as invalid gets the focus, or the first answer of a question marked as unanswered.
 */
export function Refusal({ children }: { children: ReactNode }) {
  const place = useContext(RefusalPlaceContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another reason may be about another field
  useEffect(() => {
    place?.closest("section")?.querySelector<HTMLElement>(AT_FAULT)?.focus();
  }, [place, children]);
  if (!children) return null;
  const notice = <Notice tone="danger">{children}</Notice>;
  return place ? createPortal(notice, place) : notice;
}
