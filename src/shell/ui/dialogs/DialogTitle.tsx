import type { ReactNode } from "react";

type DialogTitleProps = { id: string; level?: 1 | 2; onTap?: (() => void) | undefined; children: ReactNode };

/**
 * The title of what lies over the page. For keys and screen readers it is a heading, where the focus may begin without
 * doing anything; a tap on it closes, as the cross beside it does.
 */
export function DialogTitle({ id, level = 2, onTap, children }: DialogTitleProps) {
  const Heading = `h${level}` as const;
  return (
    <Heading id={id} tabIndex={-1} className={onTap && "pv-title-closes"} onClick={onTap}>
      {children}
    </Heading>
  );
}
