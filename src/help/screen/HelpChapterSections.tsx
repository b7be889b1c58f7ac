import { Bookmark, Image, Lightbulb, MousePointerClick, PencilLine, Route, TextCursorInput } from "lucide-react";
import type { ReactNode } from "react";
import { countOf } from "../../base/text";
import { SectionCard } from "../../shell/ui";
import type { HelpChapter } from "../helpContent";
import { chapterTargetId, type HelpTargetKind, helpTargetId } from "../targets";
import { ReferenceFold } from "./Fold";
import {
  HelpCapabilityRow,
  HelpCommandGroupPanel,
  HelpControlRow,
  HelpFieldGroupPanel,
  HelpFlowDiagram,
  HelpGlossaryRow,
  HelpPrimerCard,
} from "./HelpEntries";
import { HelpFigureView } from "./HelpFigureView";
import { type GuidePictures, HelpProcessPanel, StepGuidePanel } from "./HelpProcessPanel";

type ChapterProps = { chapter: HelpChapter };
type ChapterWithPicturesProps = ChapterProps & { pictures: GuidePictures };

type HelpChapterSectionsProps = ChapterWithPicturesProps & {
  /** What only this chapter has, before its explanations. */
  beside?: ReactNode;
};

/**
 * A chapter: first the guides, all closed but the one that was asked for, then what explains buttons, words and
 * pictures.
 */
export function HelpChapterSections({ chapter, pictures, beside }: HelpChapterSectionsProps) {
  const { id, glossary = [], commandGroups = [] } = chapter;
  if (glossary.length > 0) {
    return (
      <>
        <Guides chapter={chapter} pictures={pictures} />
        <Reminders chapter={chapter} />
      </>
    );
  }
  return (
    <>
      <div className="pv-columns">
        <div className="pv-stack">
          <Guides chapter={chapter} pictures={pictures} />
          <Ideas chapter={chapter} />
        </div>
        <div className="pv-stack">
          {beside}
          <Reminders chapter={chapter} />
          <Explanations chapter={chapter} pictures={pictures} />
          <Words chapter={chapter} />
        </div>
      </div>
      {commandGroups.length > 0 && (
        <div className="pv-columns">
          {commandGroups.map((group) => (
            <HelpCommandGroupPanel
              key={group.title}
              group={group}
              targetId={helpTargetId(id, "command", group.title)}
            />
          ))}
        </div>
      )}
    </>
  );
}

function Guides({ chapter, pictures }: ChapterWithPicturesProps) {
  const { id, title, eyebrow, summary, walkthrough, quickStart, processes, glossary = [] } = chapter;
  return (
    <SectionCard>
      <header id={chapterTargetId(id)} className="pv-help-chapter">
        <p className="pv-help-kicker">{eyebrow}</p>
        <h2 className="pv-section-title">{title}</h2>
        <p className="pv-body-muted">{summary}</p>
      </header>
      {walkthrough && (
        <StepGuidePanel
          guide={walkthrough}
          kicker="Beginner walkthrough"
          targetId={helpTargetId(id, "walkthrough", walkthrough.title)}
          pictures={pictures}
        />
      )}
      {quickStart && (
        <StepGuidePanel
          guide={quickStart}
          kicker="Learn this first"
          targetId={helpTargetId(id, "quick-start", quickStart.title)}
          pictures={pictures}
        />
      )}
      {processes.length > 0 && (
        <div className="pv-list">
          {processes.map((process) => (
            <HelpProcessPanel
              key={process.title}
              process={process}
              targetId={helpTargetId(id, "process", process.title)}
              pictures={pictures}
            />
          ))}
        </div>
      )}
      {glossary.length > 0 && (
        <div className="pv-list pv-list-split">
          {glossary.map((entry) => (
            <HelpGlossaryRow key={entry.term} entry={entry} targetId={helpTargetId(id, "glossary", entry.term)} />
          ))}
        </div>
      )}
    </SectionCard>
  );
}

/** A fold for all entries of a kind. */
function foldOf(chapterId: string, kind: HelpTargetKind) {
  const start = helpTargetId(chapterId, kind, "");
  return { id: `${start}all`, holds: (targetId: string) => targetId.startsWith(start) };
}

function Ideas({ chapter: { id, primer = [], flows = [], capabilities = [] } }: ChapterProps) {
  if (primer.length + flows.length + capabilities.length === 0) return null;
  const byUse = [...flows].sort((a, b) => Number(a.technical ?? false) - Number(b.technical ?? false));
  return (
    <SectionCard className="pv-list">
      {primer.length > 0 && (
        <ReferenceFold
          {...foldOf(id, "primer")}
          icon={Lightbulb}
          title="Good to know"
          subtitle={countOf(primer.length, "short explanation")}
        >
          <div className="pv-help-primers">
            {primer.map((entry) => (
              <HelpPrimerCard key={entry.title} entry={entry} targetId={helpTargetId(id, "primer", entry.title)} />
            ))}
          </div>
        </ReferenceFold>
      )}
      {flows.length > 0 && (
        <ReferenceFold
          {...foldOf(id, "flow")}
          icon={Route}
          title="How it all connects"
          subtitle="Step by step, as a picture"
        >
          {byUse.map((flow) => (
            <HelpFlowDiagram key={flow.title} flow={flow} targetId={helpTargetId(id, "flow", flow.title)} />
          ))}
        </ReferenceFold>
      )}
      {capabilities.length > 0 && (
        <ReferenceFold
          {...foldOf(id, "capability")}
          icon={PencilLine}
          title="What you can change"
          subtitle="And what stays protected"
        >
          <div className="pv-list">
            {capabilities.map((capability) => (
              <HelpCapabilityRow
                key={capability.item}
                capability={capability}
                targetId={helpTargetId(id, "capability", capability.item)}
              />
            ))}
          </div>
        </ReferenceFold>
      )}
    </SectionCard>
  );
}

function Reminders({ chapter: { remember } }: ChapterProps) {
  if (remember.length === 0) return null;
  return (
    <SectionCard className="pv-help-remember">
      <Bookmark />
      <div>
        <h2>Remember</h2>
        <ul className="pv-bullets">
          {remember.map((reminder) => (
            <li key={reminder}>{reminder}</li>
          ))}
        </ul>
      </div>
    </SectionCard>
  );
}

function Explanations({ chapter: { id, controls, figures }, pictures }: ChapterWithPicturesProps) {
  if (controls.length + figures.length === 0) return null;
  return (
    <SectionCard className="pv-list">
      {controls.length > 0 && (
        <ReferenceFold
          {...foldOf(id, "control")}
          icon={MousePointerClick}
          title="What each button does"
          subtitle={countOf(controls.length, "control")}
        >
          <ul className="pv-list">
            {controls.map((control) => (
              <HelpControlRow
                key={control.label}
                control={control}
                targetId={helpTargetId(id, "control", control.label)}
              />
            ))}
          </ul>
        </ReferenceFold>
      )}
      {figures.length > 0 && (
        <ReferenceFold
          id={`help-${id}-pictures`}
          icon={Image}
          title="Pictures of this chapter"
          subtitle={countOf(figures.length, "picture")}
        >
          <div className="pv-help-pictures">
            {figures.map((figure) => (
              <HelpFigureView key={figure.src} figure={figure} onZoom={pictures.onEnlarge} />
            ))}
          </div>
        </ReferenceFold>
      )}
    </SectionCard>
  );
}

function Words({ chapter: { id, fieldGroups = [] } }: ChapterProps) {
  if (fieldGroups.length === 0) return null;
  return (
    <SectionCard className="pv-list">
      <header className="pv-help-intro">
        <TextCursorInput />
        <h2>What each word means</h2>
      </header>
      {fieldGroups.map((group) => (
        <HelpFieldGroupPanel key={group.title} group={group} chapterId={id} />
      ))}
    </SectionCard>
  );
}
