import type { LucideIcon } from "lucide-react";
import { createContext, type ReactNode, useContext, useState } from "react";
import { joinClasses } from "../../shell/ui";
import type { GuidePlace } from "./guidePlace";

/** What was asked for decides what stands open at first. */
export const GuidePlaceContext = createContext<GuidePlace | null>(null);

type FoldProps = {
  id: string;
  /** Whether this entry lies in it. */
  holds?: (targetId: string) => boolean;
  className?: string;
  summary: ReactNode;
  children: ReactNode;
};

/** What folds away. Its content is drawn once it is open: a chapter has thousands of lines. */
export function Fold({ id, holds, className, summary, children }: FoldProps) {
  const place = useContext(GuidePlaceContext);
  const [isOpen, setOpen] = useState(() => {
    if (place?.left) return place.left.open.includes(id);
    return place?.targetId !== undefined && (place.targetId === id || holds?.(place.targetId) === true);
  });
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

type ReferenceFoldProps = Omit<FoldProps, "summary" | "className"> & {
  icon: LucideIcon;
  title: string;
  subtitle: string;
};

/** Entries of one kind, behind a line that says what they are. */
export function ReferenceFold({ icon: Icon, title, subtitle, ...fold }: ReferenceFoldProps) {
  return (
    <Fold
      {...fold}
      summary={
        <>
          <Icon />
          <span className="pv-row-text">
            <strong>{title}</strong>
            <small>{subtitle}</small>
          </span>
        </>
      }
    />
  );
}
