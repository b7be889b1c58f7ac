import { X } from "lucide-react";
import type { ComponentPropsWithRef } from "react";
import { IconButton } from "./buttons";
import type { ChipTone } from "./chips";
import { joinClasses } from "./classes";

type NoticeProps = ComponentPropsWithRef<"div"> & {
  tone: ChipTone;
  /** With a label, the notice has a button that puts it away. */
  dismissLabel?: string;
  onDismiss?: () => void;
};

/** What just happened is read out, bad news at once. Give the role "note" to what stands there from the beginning. */
export function Notice({ tone, dismissLabel, onDismiss, className, children, ...notice }: NoticeProps) {
  return (
    <div
      role={tone === "danger" ? "alert" : "status"}
      {...notice}
      className={joinClasses("pv-notice", `pv-tone-${tone}`, className)}
    >
      {children}
      {dismissLabel && (
        <IconButton aria-label={dismissLabel} title="Dismiss" onClick={onDismiss}>
          <X />
        </IconButton>
      )}
    </div>
  );
}
