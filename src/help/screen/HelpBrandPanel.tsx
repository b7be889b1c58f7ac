import { useId } from "react";
import { BrandMark } from "../../shell/ui";
import type { HelpChapter } from "../helpContent";

type HelpBrandPanelProps = { chapter: HelpChapter; number: number; count: number };

/** Whose guide it is, and where in it one reads. */
export function HelpBrandPanel({ chapter, number, count }: HelpBrandPanelProps) {
  const titleId = useId();
  const progress = `Chapter ${number} of ${count}`;
  return (
    <section className="pv-help-head" aria-labelledby={titleId}>
      <BrandMark />
      <p>
        <strong id={titleId}>Provendi User Guide</strong>
        <small>One task at a time</small>
      </p>
      {/* biome-ignore lint/a11y/useSemanticElements: no form fields */}
      <div role="group" aria-label={progress}>
        <small>{progress}</small>
        <strong>{chapter.navLabel}</strong>
      </div>
    </section>
  );
}
