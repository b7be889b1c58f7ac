import type { ReactNode } from "react";
import { BrandHeader, MobileAppShell } from "../../shell/ui";

type DevPageProps = { onOpenMenu?: () => void; children: ReactNode };

/** The app's frame around a page that no screen leads to. */
export function DevPage({ onOpenMenu = () => undefined, children }: DevPageProps) {
  return (
    <MobileAppShell>
      <BrandHeader onOpenMenu={onOpenMenu} />
      <div className="pv-stack">{children}</div>
    </MobileAppShell>
  );
}

/** The same without the frame. */
export function PlainDevPage({ children }: { children: ReactNode }) {
  return (
    <MobileAppShell deviceLayout="desktop">
      <div className="pv-stack">{children}</div>
    </MobileAppShell>
  );
}
