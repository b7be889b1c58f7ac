import type { RefObject } from "react";
import { BrandHeader } from "../ui";

type AppHeaderProps = {
  drawerOpen: boolean;
  menuButtonRef: RefObject<HTMLButtonElement | null>;
  onOpenDrawer: () => void;
};

export function AppHeader({ drawerOpen, menuButtonRef, onOpenDrawer }: AppHeaderProps) {
  return (
    <BrandHeader title="Provendi AI" menuButtonRef={menuButtonRef} menuOpen={drawerOpen} onOpenMenu={onOpenDrawer} />
  );
}
