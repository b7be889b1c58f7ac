import { type ReactNode, useEffect, useRef } from "react";

/** Takes the focus when its step begins, so that it is read out and the keyboard goes on from there. */
export function StepHeading({ children }: { children: ReactNode }) {
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => heading.current?.focus({ preventScroll: true }), []);
  return (
    <h3 ref={heading} className="pv-section-title" tabIndex={-1}>
      {children}
    </h3>
  );
}
