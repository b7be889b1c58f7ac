import type { RefObject } from "react";
import type { HeaderMark, Page } from "../pagePart";
import { BrandHeader } from "../ui";

type AppHeaderProps = {
  marks: readonly HeaderMark[];
  page: Page;
  drawerOpen: boolean;
  menuButtonRef: RefObject<HTMLButtonElement | null>;
  onOpenDrawer: () => void;
};

export function AppHeader({ marks, page, drawerOpen, menuButtonRef, onOpenDrawer }: AppHeaderProps) {
  const drawMarks = (place: HeaderMark["place"]) => {
    const drawn = marks
      .filter((mark) => mark.place === place)
      .map(({ Mark }, index) => <Mark key={index} page={page} />);
    return drawn.length > 0 ? drawn : undefined;
  };
  return (
    <BrandHeader
      title="Provendi AI"
      menuButtonRef={menuButtonRef}
      menuOpen={drawerOpen}
      onOpenMenu={onOpenDrawer}
      mark={drawMarks("brand")}
      status={drawMarks("end")}
      statusPlacement="beside"
    />
  );
}
