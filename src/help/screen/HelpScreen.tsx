import { startTransition, useMemo, useRef, useState } from "react";
import { ReturnScreenSection } from "../../shell/frame/ReturnScreenSection";
import { HELP_CHAPTERS, HELP_FIGURES_BY_SOURCE } from "../guide";
import type { HelpChapter, HelpFigure } from "../helpContent";
import { searchHelp } from "../search/searchHelp";
import { HELP_CHAPTER_TOPICS, type HelpChapterTopics, type HelpSearchItem } from "../search/searchIndex";
import { EnlargedFigure } from "./EnlargedFigure";
import { GuidePlaceContext } from "./Fold";
import { readDepth } from "./guidePlace";
import { HelpBrandPanel } from "./HelpBrandPanel";
import { HelpChapterSections } from "./HelpChapterSections";
import { HelpChapterTabs } from "./HelpChapterTabs";
import { HelpSearch } from "./HelpSearch";
import { StartReference, TaskCards } from "./StartCards";
import { useGuidePlace } from "./useGuidePlace";
import "./help.css";

type HelpScreenProps = {
  /** Leaves the guide, which is so many entries back in the browser's history. */
  onClose: (steps: number) => void;
};

export default function HelpScreen({ onClose }: HelpScreenProps) {
  return <GuideScreen guide={GUIDE} onClose={onClose} />;
}

export interface Guide {
  readonly chapters: readonly HelpChapter[];
  readonly figures: ReadonlyMap<string, HelpFigure>;
  readonly topics: readonly HelpChapterTopics[];
  readonly search: (typed: string) => readonly HelpSearchItem[];
}

const GUIDE: Guide = {
  chapters: HELP_CHAPTERS,
  figures: HELP_FIGURES_BY_SOURCE,
  topics: HELP_CHAPTER_TOPICS,
  search: searchHelp,
};

export function GuideScreen({ guide, onClose }: HelpScreenProps & { guide: Guide }) {
  const { chapters, figures, topics, search } = guide;
  const content = useRef<HTMLDivElement>(null);
  const { place, visit, open } = useGuidePlace(content, { chapterId: chapters[0]!.id });
  const [enlarged, setEnlarged] = useState<HelpFigure | null>(null);
  const pictures = useMemo(
    () => ({ figures, onEnlarge: (figure: HelpFigure) => startTransition(() => setEnlarged(figure)) }),
    [figures],
  );

  // A place may come from an older release.
  const index = Math.max(
    0,
    chapters.findIndex(({ id }) => id === place.chapterId),
  );
  const chapter = chapters[index]!;
  const isStart = index === 0;
  return (
    <>
      <ReturnScreenSection
        title="Help & User Guide"
        question="How do I use Provendi?"
        onTitleClick={() => onClose(readDepth() + 1)}
      >
        <div className="pv-help-bar">
          <HelpSearch search={search} onSelect={({ chapterId, targetId }) => open(chapterId, targetId)} />
          <HelpChapterTabs chapters={chapters} activeId={chapter.id} onSelect={(id) => open(id)} />
        </div>
        <div ref={content} className="pv-help-content">
          <GuidePlaceContext key={visit} value={place}>
            <div className="pv-stack">
              {isStart && <TaskCards onOpen={open} />}
              <HelpBrandPanel chapter={chapter} number={index + 1} count={chapters.length} />
              <HelpChapterSections
                chapter={chapter}
                pictures={pictures}
                beside={isStart && <StartReference topics={topics} onOpen={open} />}
              />
            </div>
          </GuidePlaceContext>
        </div>
      </ReturnScreenSection>
      {enlarged && <EnlargedFigure figure={enlarged} onClose={() => setEnlarged(null)} />}
    </>
  );
}
