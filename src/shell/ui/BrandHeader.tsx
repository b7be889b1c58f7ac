import { Menu } from "lucide-react";
import type { ReactNode, Ref } from "react";
import { BrandMark, PRODUCT_NAME, PRODUCT_TAGLINE } from "./brand";
import { IconButton } from "./buttons";

type BrandHeaderProps = {
  title?: string;
  tagline?: string;
  onOpenMenu: () => void;
  status?: ReactNode;
  /** Stands in the place of the brand mark. */
  mark?: ReactNode;
  statusPlacement?: "below" | "beside";
  menuButtonRef?: Ref<HTMLButtonElement>;
  menuOpen?: boolean;
};

export function BrandHeader({
  title = PRODUCT_NAME,
  tagline = PRODUCT_TAGLINE,
  onOpenMenu,
  status,
  mark,
  statusPlacement = "below",
  menuButtonRef,
  menuOpen,
}: BrandHeaderProps) {
  const statusBeside = Boolean(status) && statusPlacement === "beside";
  return (
    <header
      className="pv-brand-header"
      data-brand-status={mark ? "true" : undefined}
      data-status-placement={statusBeside ? "beside" : undefined}
    >
      <IconButton
        ref={menuButtonRef}
        className="pv-header-button"
        aria-label="Open menu"
        aria-haspopup={menuOpen === undefined ? undefined : "dialog"}
        aria-expanded={menuOpen}
        onClick={onOpenMenu}
      >
        <Menu />
      </IconButton>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form */}
      <div className="pv-brand-lockup" role="group" aria-label={`${title}, ${tagline}`}>
        {mark || <BrandMark />}
        <span className="pv-brand-title">{title}</span>
        <span className="pv-brand-tagline">{tagline}</span>
        {status && !statusBeside && <div className="pv-brand-status">{status}</div>}
      </div>
      {statusBeside ? <div className="pv-brand-status">{status}</div> : <span aria-hidden="true" />}
    </header>
  );
}
