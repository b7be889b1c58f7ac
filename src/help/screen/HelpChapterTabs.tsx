import { useLayoutEffect, useRef } from "react";
import type { HelpChapter } from "../helpContent";

type HelpChapterTabsProps = {
  chapters: readonly HelpChapter[];
  activeId: string;
  onSelect: (chapterId: string) => void;
};

export function HelpChapterTabs({ chapters, activeId, onSelect }: HelpChapterTabsProps) {
  const tabs = useRef<HTMLElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another tab is marked
  useLayoutEffect(() => {
    const bar = tabs.current;
    const active = bar?.querySelector("[aria-current]")?.getBoundingClientRect();
    if (!bar || !active) return;
    const { left, right } = bar.getBoundingClientRect();
    const edge = Number.parseFloat(getComputedStyle(bar).paddingInlineStart);
    if (active.left < left + edge || active.right > right - edge) bar.scrollLeft += active.left - left - edge;
  }, [activeId]);

  return (
    <nav ref={tabs} className="pv-help-tabs" aria-label="Help chapters">
      {chapters.map(({ id, navLabel }, index) => (
        <button key={id} type="button" aria-current={id === activeId ? "page" : undefined} onClick={() => onSelect(id)}>
          <span>{index + 1}</span>
          {navLabel}
        </button>
      ))}
    </nav>
  );
}
