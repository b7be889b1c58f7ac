import { Play } from "lucide-react";
import { OutsideLink } from "../../ai/connections/screen/OutsideLink";
import type { HelpFigure, HelpProcess, HelpStepGuide } from "../helpContent";
import { Fold } from "./Fold";
import { HelpFigureView } from "./HelpFigureView";

/** The pictures that entries may name, and what shows one large. */
export interface GuidePictures {
  readonly figures: ReadonlyMap<string, HelpFigure>;
  readonly onEnlarge: (figure: HelpFigure) => void;
}

type HelpProcessPanelProps = { process: HelpProcess; targetId: string; pictures: GuidePictures };

export function HelpProcessPanel({ process, targetId, pictures }: HelpProcessPanelProps) {
  const { title, outcome, figureSources = [], links = [] } = process;
  const figures = findFigures(pictures, figureSources);
  return (
    <Fold
      id={targetId}
      className="pv-help-process"
      summary={
        <span className="pv-row-text">
          <strong>{title}</strong>
          <small>
            <b>Why you would use this:</b> {outcome}
          </small>
        </span>
      }
    >
      <Steps guide={process} pictures={pictures} />
      {figures.length > 0 && (
        <section className="pv-help-screens" aria-label={`Screenshots for ${title}`}>
          <header>
            <small>Actual screens for this task</small>
            <h3>See where to tap</h3>
            <p>Use the numbered markers below with the steps above. Tap a screenshot to enlarge it.</p>
          </header>
          <Figures figures={figures} pictures={pictures} />
        </section>
      )}
      {links.length > 0 && (
        // biome-ignore lint/a11y/useSemanticElements: no form fields
        <div className="pv-help-links" role="group" aria-label={`Useful links for ${title}`}>
          {links.map(({ label, href }) => (
            <OutsideLink key={href} href={href}>
              {label}
            </OutsideLink>
          ))}
        </div>
      )}
      <Note text={process.note} />
    </Fold>
  );
}

type StepGuidePanelProps = {
  guide: HelpStepGuide;
  kicker: string;
  targetId: string;
  pictures: GuidePictures;
};

/** The guide that somebody new begins with. */
export function StepGuidePanel({ guide, kicker, targetId, pictures }: StepGuidePanelProps) {
  return (
    <Fold
      id={targetId}
      className="pv-help-walkthrough"
      summary={
        <>
          <span className="pv-help-tile">
            <Play />
          </span>
          <span className="pv-row-text">
            <small>{kicker}</small>
            <strong>{guide.title}</strong>
          </span>
        </>
      }
    >
      <p className="pv-body-muted">{guide.outcome}</p>
      <Steps guide={guide} pictures={pictures} />
      <Note text={guide.note} />
    </Fold>
  );
}

function Steps({ guide, pictures }: { guide: HelpStepGuide; pictures: GuidePictures }) {
  return (
    <ol className="pv-help-steps">
      {guide.steps.map((step, index) => {
        const number = index + 1;
        const figures = findFigures(pictures, guide.stepFigureSources?.[number] ?? []);
        return (
          <li key={step}>
            <span className="pv-help-number">{number}</span>
            <p>{step}</p>
            {figures.length > 0 && (
              // biome-ignore lint/a11y/useSemanticElements: no form fields
              <div role="group" aria-label={`Screenshots for step ${number}`}>
                <Figures figures={figures} pictures={pictures} />
              </div>
            )}
          </li>
        );
      })}
    </ol>
  );
}

function Figures({ figures, pictures }: { figures: readonly HelpFigure[]; pictures: GuidePictures }) {
  return figures.map((figure) => <HelpFigureView key={figure.src} figure={figure} onZoom={pictures.onEnlarge} />);
}

function findFigures({ figures }: GuidePictures, sources: readonly string[]): readonly HelpFigure[] {
  return sources.flatMap((source) => figures.get(source) ?? []);
}

function Note({ text }: { text: string | undefined }) {
  if (!text) return null;
  return (
    <p>
      <b>Note:</b> {text}
    </p>
  );
}
