import { ChevronRight, LayoutGrid, Lightbulb, List, ListOrdered } from "lucide-react";
import type { ReactNode } from "react";
import { countOf } from "../../base/text";
import { SectionCard } from "../../shell/ui";
import {
  HELP_FIRST_JOURNEY_STEPS,
  HELP_START_TIPS,
  HELP_TASK_CARDS,
  HELP_TOPIC_CARDS,
  type HelpProcessCard,
} from "../cards";
import { HELP_ICONS } from "../icons";
import type { HelpChapterTopics } from "../search/searchIndex";
import { helpTargetId } from "../targets";
import { Fold, ReferenceFold } from "./Fold";

export type OpenEntry = (chapterId: string, targetId?: string) => void;

/** What most people open the guide for. */
export function TaskCards({ onOpen }: { onOpen: OpenEntry }) {
  return (
    <SectionCard className="pv-list-card">
      <div className="pv-section-header">
        <h2 className="pv-section-title">Answers people need most</h2>
      </div>
      <div className="pv-list pv-help-cards">
        {HELP_TASK_CARDS.map(({ icon, label, detail, chapterId, section = "process", processTitle }) => {
          const Icon = HELP_ICONS[icon];
          return (
            <EntryCard
              key={label}
              mark={<Icon />}
              label={label}
              detail={detail}
              onPress={() => onOpen(chapterId, helpTargetId(chapterId, section, processTitle))}
            />
          );
        })}
      </div>
    </SectionCard>
  );
}

type StartReferenceProps = { topics: readonly HelpChapterTopics[]; onOpen: OpenEntry };

/** The ways into the guide for those who don't know yet what to ask. */
export function StartReference({ topics, onOpen }: StartReferenceProps) {
  const makeCard = ({ number, label, detail, chapterId, section, title }: HelpProcessCard) => (
    <EntryCard
      key={label}
      mark={number && <span className="pv-help-number">{number}</span>}
      label={label}
      detail={detail}
      onPress={() => onOpen(chapterId, helpTargetId(chapterId, section, title))}
    />
  );
  return (
    <SectionCard className="pv-list">
      <ReferenceFold
        id="help-start-journey"
        icon={ListOrdered}
        title="From an empty pantry to dinner"
        subtitle={`${countOf(HELP_FIRST_JOURNEY_STEPS.length, "step")}, in order`}
      >
        <ol className="pv-list">
          {HELP_FIRST_JOURNEY_STEPS.map((step) => (
            <li key={step.label}>{makeCard(step)}</li>
          ))}
        </ol>
      </ReferenceFold>
      <ReferenceFold
        id="help-start-topics"
        icon={LayoutGrid}
        title="Help by topic"
        subtitle="Devices, pantries, books, lists"
      >
        <div className="pv-list">{HELP_TOPIC_CARDS.map(makeCard)}</div>
      </ReferenceFold>
      <ReferenceFold
        id="help-start-tips"
        icon={Lightbulb}
        title="First advice"
        subtitle={`${countOf(HELP_START_TIPS.length, "thing")} worth knowing`}
      >
        <ul className="pv-bullets">
          {HELP_START_TIPS.map((tip) => (
            <li key={tip}>{tip}</li>
          ))}
        </ul>
      </ReferenceFold>
      <ReferenceFold
        id="help-start-index"
        icon={List}
        title="Everything in this guide"
        subtitle="All buttons, fields and guides"
      >
        <div className="pv-list">
          {topics.map((chapter) => (
            <ChapterTopics key={chapter.chapterId} chapter={chapter} onOpen={onOpen} />
          ))}
        </div>
      </ReferenceFold>
    </SectionCard>
  );
}

function ChapterTopics({ chapter, onOpen }: { chapter: HelpChapterTopics; onOpen: OpenEntry }) {
  const { chapterId, chapterLabel, items } = chapter;
  return (
    <Fold
      id={`help-start-index-${chapterId}`}
      className="pv-help-topics"
      summary={
        <>
          <h3>{chapterLabel}</h3>
          <span className="pv-availability-chip pv-tone-neutral">{items.length}</span>
        </>
      }
    >
      <div className="pv-list">
        {items.map(({ section, title, targetId }) => (
          <button
            key={targetId}
            type="button"
            className="pv-row pv-help-line"
            onClick={() => onOpen(chapterId, targetId)}
          >
            <span className="pv-row-text">
              {title}
              <small>{section}</small>
            </span>
          </button>
        ))}
      </div>
    </Fold>
  );
}

type EntryCardProps = { mark?: ReactNode; label: string; detail: string; onPress: () => void };

function EntryCard({ mark, label, detail, onPress }: EntryCardProps) {
  return (
    <button type="button" className="pv-row pv-help-card" onClick={onPress}>
      {mark}
      <span className="pv-row-text">
        <strong>{label}</strong>
        <small>{detail}</small>
      </span>
      <ChevronRight />
    </button>
  );
}
