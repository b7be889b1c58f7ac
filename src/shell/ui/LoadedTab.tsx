import { Eye, X } from "lucide-react";
import type { MouseEvent } from "react";

type LoadedTabProps = {
  name: string;
  isViewed: boolean;
  /** What a press does, for those who can't see the tabs. */
  hint: string;
  /** What it stands for besides, such as "Add destination". */
  state?: string;
  onView: () => void;
  /** A second button, which puts the tab away. */
  unload?: UnloadButton | false;
};

type UnloadButton = { label: string; title: string; disabled: boolean; onUnload: () => void };

/** One of the loaded pantries or recipe books beside a screen's title. */
export function LoadedTab({ name, isViewed, hint, state, onView, unload }: LoadedTabProps) {
  return (
    <span className="pv-loaded-tab">
      <button
        ref={isViewed ? bringIntoView : undefined}
        type="button"
        title={name}
        aria-pressed={isViewed}
        aria-label={`${name}: ${state ?? (isViewed ? "Viewing" : "Loaded")}. ${hint}`}
        onClick={onView}
      >
        {isViewed && <Eye />}
        {name}
      </button>
      {unload && (
        <button
          type="button"
          aria-label={unload.label}
          title={unload.title}
          disabled={unload.disabled}
          onClick={(event) => {
            keepFocusInTrack(event);
            unload.onUnload();
          }}
        >
          <X />
        </button>
      )}
    </span>
  );
}

/** Pressed from the keyboard, the button would take the focus along when it goes. */
function keepFocusInTrack({ detail, currentTarget: { parentElement: tab } }: MouseEvent): void {
  const neighbour = tab?.previousElementSibling ?? tab?.nextElementSibling;
  if (detail === 0) neighbour?.querySelector("button")?.focus();
}

function bringIntoView(tab: HTMLElement | null): void {
  tab?.scrollIntoView({ block: "nearest", inline: "nearest" });
}
