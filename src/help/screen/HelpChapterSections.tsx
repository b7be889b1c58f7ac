import {
  Bookmark,
  Image,
  Lightbulb,
  type LucideIcon,
  MousePointerClick,
  PencilLine,
  Route,
  TextCursorInput,
} from "lucide-react";
import type { ReactNode } from "react";
import { countOf } from "../../base/text";
import { SectionCard } from "../../shell/ui";
import type { HelpChapter } from "../helpContent";
import { chapterTargetId, fieldTargetName, type HelpTargetKind, helpTargetId } from "../targets";
import { Fold } from "./Fold";
import type { GuidePlace } from "./guidePlace";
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

type HelpChapterSectionsProps = {
  chapter: HelpChapter;
  place: GuidePlace;
  pictures: GuidePictures;
  /** What only this chapter has, above its explanations. */
  beside?: ReactNode;
};

/**
 * A chapter: first the guides, all closed but the one that was asked for, then what explains buttons, words and
 * pictures.
 */
export function HelpChapterSections({ chapter, place, pictures, beside }: HelpChapterSectionsProps) {
  const { id, walkthrough, quickStart, primer = [], flows = [], capabilities = [], processes, controls } = chapter;
  const { fieldGroups = [], glossary = [], commandGroups = [], figures, remember } = chapter;
  const target = (kind: HelpTargetKind, name: string) => helpTargetId(id, kind, name);
  const startsOpen = (foldId: string, holdsTarget = (targetId: string) => targetId === foldId) =>
    place.left ? place.left.open.includes(foldId) : place.targetId !== undefined && holdsTarget(place.targetId);

  /** Entries of one kind, behind a line that says what they are. */
  const makeReference = (kind: HelpTargetKind | "figures", [Icon, title, subtitle]: Heading, entries: ReactNode) => {
    const foldId = `help-${id}-${kind}`;
    return (
      <Fold
        key={kind}
        id={foldId}
        startsOpen={startsOpen(foldId, (targetId) => targetId.startsWith(`${foldId}-`))}
        summary={
          <>
            <Icon />
            <span className="pv-row-text">
              <strong>{title}</strong>
              <small>{subtitle}</small>
            </span>
          </>
        }
      >
        {entries}
      </Fold>
    );
  };

  const ideas = [
    primer.length > 0 &&
      makeReference(
        "primer",
        [Lightbulb, "Good to know", countOf(primer.length, "short explanation")],
        <div className="pv-help-primers">
          {primer.map((entry) => (
            <HelpPrimerCard key={entry.title} entry={entry} targetId={target("primer", entry.title)} />
          ))}
        </div>,
      ),
    flows.length > 0 &&
      makeReference(
        "flow",
        [Route, "How it all connects", "Step by step, as a picture"],
        [...flows]
          .sort((a, b) => Number(a.technical ?? false) - Number(b.technical ?? false))
          .map((flow) => <HelpFlowDiagram key={flow.title} flow={flow} targetId={target("flow", flow.title)} />),
      ),
    capabilities.length > 0 &&
      makeReference(
        "capability",
        [PencilLine, "What you can change", "And what stays protected"],
        <div className="pv-list">
          {capabilities.map((capability) => (
            <HelpCapabilityRow
              key={capability.item}
              capability={capability}
              targetId={target("capability", capability.item)}
            />
          ))}
        </div>,
      ),
  ].filter(Boolean);

  const explanations = [
    controls.length > 0 &&
      makeReference(
        "control",
        [MousePointerClick, "What each button does", countOf(controls.length, "control")],
        <ul className="pv-list">
          {controls.map((control) => (
            <HelpControlRow key={control.label} control={control} targetId={target("control", control.label)} />
          ))}
        </ul>,
      ),
    figures.length > 0 &&
      makeReference(
        "figures",
        [Image, "Pictures of this chapter", countOf(figures.length, "picture")],
        <div className="pv-help-pictures">
          {figures.map((figure) => (
            <HelpFigureView key={figure.src} figure={figure} onZoom={pictures.onEnlarge} />
          ))}
        </div>,
      ),
  ].filter(Boolean);

  const guides = (
    <SectionCard>
      <header id={chapterTargetId(id)} className="pv-help-chapter">
        <p className="pv-help-kicker">{chapter.eyebrow}</p>
        <h2 className="pv-section-title">{chapter.title}</h2>
        <p className="pv-body-muted">{chapter.summary}</p>
      </header>
      {walkthrough && (
        <StepGuidePanel
          guide={walkthrough}
          kicker="Beginner walkthrough"
          targetId={target("walkthrough", walkthrough.title)}
          startsOpen={startsOpen(target("walkthrough", walkthrough.title))}
          pictures={pictures}
        />
      )}
      {quickStart && (
        <StepGuidePanel
          guide={quickStart}
          kicker="Learn this first"
          targetId={target("quick-start", quickStart.title)}
          startsOpen={startsOpen(target("quick-start", quickStart.title))}
          pictures={pictures}
        />
      )}
      {processes.length > 0 && (
        <div className="pv-list">
          {processes.map((process) => {
            const targetId = target("process", process.title);
            return (
              <HelpProcessPanel
                key={process.title}
                process={process}
                targetId={targetId}
                startsOpen={startsOpen(targetId)}
                pictures={pictures}
              />
            );
          })}
        </div>
      )}
      {glossary.length > 0 && (
        <div className="pv-list pv-list-split">
          {glossary.map((entry) => (
            <HelpGlossaryRow key={entry.term} entry={entry} targetId={target("glossary", entry.term)} />
          ))}
        </div>
      )}
    </SectionCard>
  );

  const reminders = remember.length > 0 && (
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

  if (processes.length === 0 && glossary.length > 0) {
    return (
      <>
        {guides}
        {reminders}
      </>
    );
  }
  return (
    <>
      <div className="pv-columns">
        <div className="pv-stack">
          {guides}
          {ideas.length > 0 && <SectionCard className="pv-list">{ideas}</SectionCard>}
        </div>
        <div className="pv-stack">
          {beside}
          {reminders}
          {explanations.length > 0 && <SectionCard className="pv-list">{explanations}</SectionCard>}
          {fieldGroups.length > 0 && (
            <SectionCard className="pv-list">
              <header className="pv-help-intro">
                <TextCursorInput />
                <h2>What each word means</h2>
              </header>
              {fieldGroups.map((group) => (
                <HelpFieldGroupPanel
                  key={group.title}
                  group={group}
                  chapterId={id}
                  startsOpen={startsOpen(target("field", group.title), (targetId) =>
                    group.fields.some(({ label }) => target("field", fieldTargetName(group.title, label)) === targetId),
                  )}
                />
              ))}
            </SectionCard>
          )}
        </div>
      </div>
      {commandGroups.length > 0 && (
        <div className="pv-columns">
          {commandGroups.map((group) => (
            <HelpCommandGroupPanel key={group.title} group={group} targetId={target("command", group.title)} />
          ))}
        </div>
      )}
    </>
  );
}

type Heading = readonly [icon: LucideIcon, title: string, subtitle: string];
