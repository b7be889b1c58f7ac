import { type ReactNode, useState } from "react";
import { joinClasses } from "../../shell/ui";

type FoldProps = {
  id: string;
  className?: string;
  startsOpen: boolean;
  summary: ReactNode;
  children: ReactNode;
};

/** What folds away. Its content is drawn once it is open: a chapter has thousands of lines. */
export function Fold({ id, className, startsOpen, summary, children }: FoldProps) {
  const [isOpen, setOpen] = useState(startsOpen);
  return (
    <details id={id} className={joinClasses("pv-details", className)} open={isOpen}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a summary is pressed by keys, too */}
      <summary
        onClick={(event) => {
          event.preventDefault();
          setOpen(!isOpen);
        }}
      >
        {summary}
      </summary>
      {isOpen && <div className="pv-details-body">{children}</div>}
    </details>
  );
}
