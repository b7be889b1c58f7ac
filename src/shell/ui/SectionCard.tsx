import type { ComponentPropsWithRef, ReactNode } from "react";
import { joinClasses } from "./classes";

export function SectionCard({ className, ...section }: ComponentPropsWithRef<"section">) {
  return <section {...section} className={joinClasses("pv-section-card", className)} />;
}

type SectionHeaderProps = { icon?: ReactNode; title: ReactNode; subtitle?: ReactNode; action?: ReactNode };

export function SectionHeader({ icon, title, subtitle, action }: SectionHeaderProps) {
  return (
    <div className={joinClasses("pv-section-header", subtitle ? "pv-header-line" : undefined)}>
      <div className="pv-section-heading">
        {icon && <span className="pv-section-icon">{icon}</span>}
        <div>
          <h2 className="pv-section-title">{title}</h2>
          {subtitle && <p className="pv-card-subtitle">{subtitle}</p>}
        </div>
      </div>
      {action && <div className="pv-section-action">{action}</div>}
    </div>
  );
}

type EmptyCardProps = { title: ReactNode; message: ReactNode; action?: ReactNode };

export function EmptyCard({ title, message, action }: EmptyCardProps) {
  return (
    <section className="pv-empty-card">
      <h2 className="pv-section-title">{title}</h2>
      <p className="pv-body-muted">{message}</p>
      {action}
    </section>
  );
}

/** An empty or failed screen, in words and with one way on. */
export function MessagePanel({ title, message, action }: EmptyCardProps) {
  return <EmptyCard title={title} message={message} action={action} />;
}
