import { HELP_CHAPTERS } from "../guide";
import type { HelpChapter } from "../helpContent";
import { chapterTargetId, fieldTargetName, type HelpTargetKind, helpTargetId } from "../targets";

export interface HelpTopicItem {
  /** What kind of entry it is, as people read it. */
  readonly section: string;
  readonly title: string;
  readonly description: string;
  readonly targetId: string;
}

export interface HelpSearchItem extends HelpTopicItem {
  readonly chapterId: string;
  readonly chapterLabel: string;
  /** All words of the entry, in lower case. */
  readonly searchText: string;
}

export interface HelpChapterTopics {
  readonly chapterId: string;
  readonly chapterLabel: string;
  readonly items: readonly HelpTopicItem[];
}

/** Every entry of the guide, chapter by chapter. */
export const HELP_SEARCH_INDEX = indexChapters(HELP_CHAPTERS);

/** What each chapter explains, for those who would rather look through a list. */
export const HELP_CHAPTER_TOPICS: readonly HelpChapterTopics[] = HELP_CHAPTERS.map((chapter) => {
  const { walkthrough, quickStart, controls, processes, fields, glossary } = listEntries(chapter);
  const items = [walkthrough, quickStart, controls, processes, fields, glossary].flat();
  return { chapterId: chapter.id, chapterLabel: chapter.navLabel, items };
}).filter(({ items }) => items.length > 0);

export function indexChapters(chapters: readonly HelpChapter[]): readonly HelpSearchItem[] {
  return chapters.flatMap((chapter) => Object.values(listEntries(chapter)).flat());
}

/** The entries of a chapter by their kinds. The order of the kinds is the one in which equally good answers stand. */
function listEntries(chapter: HelpChapter) {
  const { id: chapterId, navLabel: chapterLabel, walkthrough, quickStart, primer = [], flows = [] } = chapter;
  const { capabilities = [], processes, controls, fieldGroups = [], glossary = [], commandGroups = [] } = chapter;

  const makeItem = (
    section: string,
    targetId: string,
    [title, description]: readonly [string, string],
    words: readonly (string | undefined)[],
  ): HelpSearchItem => ({
    chapterId,
    chapterLabel,
    section,
    title,
    description,
    targetId,
    searchText: words.join(" ").toLowerCase(),
  });
  const target = (kind: HelpTargetKind, name: string) => helpTargetId(chapterId, kind, name);
  const makeGuide = (section: string, kind: HelpTargetKind) => (guide: NonNullable<typeof quickStart>) => {
    const { title, outcome, steps, note } = guide;
    return makeItem(section, target(kind, title), [title, outcome], [title, outcome, ...steps, note]);
  };

  return {
    chapter: [
      makeItem(
        "Chapter",
        chapterTargetId(chapterId),
        [chapter.title, chapter.summary],
        [
          chapter.title,
          chapterLabel,
          chapter.summary,
          ...primer.flatMap(({ title, explanation }) => [title, explanation]),
        ],
      ),
    ],
    walkthrough: [walkthrough ?? []].flat().map(makeGuide("Beginner walkthrough", "walkthrough")),
    quickStart: [quickStart ?? []].flat().map(makeGuide("Learn this first", "quick-start")),
    primer: primer.map(({ title, explanation }) =>
      makeItem("Overview", target("primer", title), [title, explanation], [title, explanation]),
    ),
    flows: flows.map(({ title, summary, note, stages }) =>
      makeItem(
        "Flow diagram",
        target("flow", title),
        [title, summary],
        [title, summary, note, ...stages.flatMap((stage) => [stage.title, stage.explanation])],
      ),
    ),
    capabilities: capabilities.map(({ item, userCan, protectedRule, where }) =>
      makeItem(
        "What you can change",
        target("capability", item),
        [item, userCan],
        [item, userCan, protectedRule, where],
      ),
    ),
    processes: processes.map(makeGuide("Step by step", "process")),
    controls: controls.map(({ label, purpose, effect }) =>
      makeItem("Control", target("control", label), [label, purpose], [label, purpose, effect]),
    ),
    fields: fieldGroups.flatMap(({ title, purpose, where, fields }) =>
      fields.map(({ label, explanation }) =>
        makeItem(
          `Field · ${title}`,
          target("field", fieldTargetName(title, label)),
          [label, explanation],
          [title, purpose, where, label, explanation],
        ),
      ),
    ),
    glossary: glossary.map(({ term, expansion, meaning, example }) =>
      makeItem("Meaning", target("glossary", term), [term, meaning], [term, expansion, meaning, example]),
    ),
    commands: commandGroups.flatMap(({ title, summary, commands }) =>
      commands.map(({ phrase, action, note }) =>
        makeItem("Voice command", target("command", title), [phrase, action], [title, summary, phrase, action, note]),
      ),
    ),
  };
}
