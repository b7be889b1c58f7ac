import type { ReactNode } from "react";
import { joinClasses } from "./classes";

type BottomNavItem = { readonly id: string; readonly icon: ReactNode; readonly label: string };

type BottomNavProps = { items: readonly BottomNavItem[]; activeId: string; onChange: (id: string) => void };

export function BottomNav({ items, activeId, onChange }: BottomNavProps) {
  return (
    <nav className="pv-bottom-nav" aria-label="Primary navigation">
      {items.map(({ id, icon, label }) => (
        <button
          key={id}
          type="button"
          className={id === activeId ? "pv-bottom-nav-active" : undefined}
          aria-current={id === activeId ? "page" : undefined}
          onClick={() => onChange(id)}
        >
          {icon}
          <span className="pv-nav-label">{label}</span>
        </button>
      ))}
    </nav>
  );
}

type SelectionActionBarProps = {
  label?: string;
  /** Where there is room, ordinary buttons where they stand. */
  inPlace?: boolean;
  children?: ReactNode;
};

/** The bar above the navigation: what to do with a selection, or the next step. */
export function SelectionActionBar({ label, inPlace, children }: SelectionActionBarProps) {
  return (
    <section className={joinClasses("pv-selection-action-bar", inPlace && "pv-bar-in-place")} aria-label={label}>
      {children}
    </section>
  );
}
