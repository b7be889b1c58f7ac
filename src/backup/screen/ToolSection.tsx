import type { ReactNode } from "react";

type ToolSectionProps = {
  icon: ReactNode;
  title: string;
  subtitle: string;
  /** The user has come for this tool. */
  startsOpen?: boolean;
  /** The section is unfolded. */
  onOpen?: () => void;
  children: ReactNode;
};

/** A tool that is rarely needed, folded away. */
export function ToolSection({ icon, title, subtitle, startsOpen, onOpen, children }: ToolSectionProps) {
  return (
    <details
      ref={startsOpen ? show : undefined}
      open={startsOpen}
      className="pv-details"
      onToggle={(event) => event.currentTarget.open && onOpen?.()}
    >
      <summary>
        {icon}
        <h2 className="pv-details-title">{title}</h2>
      </summary>
      <div className="pv-details-body">
        <p className="pv-body-muted">{subtitle}</p>
        {children}
      </div>
    </details>
  );
}

const show = (section: HTMLElement | null) => section?.scrollIntoView({ block: "center" });
