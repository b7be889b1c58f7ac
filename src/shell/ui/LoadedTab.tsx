import { Eye } from "lucide-react";
import type { ReactNode } from "react";

type LoadedTabProps = {
  name: string;
  isViewed: boolean;
  /** What a press does, for those who can't see the tabs. */
  hint: string;
  onView: () => void;
  /** A second button, which puts the tab away. */
  children?: ReactNode;
};

/** One of the loaded pantries or recipe books beside a screen's title. */
export function LoadedTab({ name, isViewed, hint, onView, children }: LoadedTabProps) {
  return (
    <span className="pv-loaded-tab">
      <button
        ref={isViewed ? bringIntoView : undefined}
        type="button"
        title={name}
        aria-pressed={isViewed}
        aria-label={`${name}: ${isViewed ? "Viewing" : "Loaded"}. ${hint}`}
        onClick={onView}
      >
        {isViewed && <Eye />}
        {name}
      </button>
      {children}
    </span>
  );
}

function bringIntoView(tab: HTMLElement | null): void {
  tab?.scrollIntoView({ block: "nearest", inline: "nearest" });
}
