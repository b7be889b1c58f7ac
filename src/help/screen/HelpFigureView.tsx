import { ZoomIn } from "lucide-react";
import { useState } from "react";
import { HELP_FIGURE_VERSION } from "../figures";
import type { HelpFigure } from "../helpContent";
import "./help.css";

type HelpFigureViewProps = { figure: HelpFigure; onZoom?: (figure: HelpFigure) => void };

/** A picture with its numbers, and what each of them stands for. */
export function HelpFigureView({ figure, onZoom }: HelpFigureViewProps) {
  const { src, alt, caption } = figure;
  // Other people's pages are drawn.
  const sort = src.endsWith(".svg") ? "picture" : "screenshot";
  return (
    <figure className="pv-help-figure">
      {onZoom ? (
        <button
          type="button"
          className="pv-help-picture"
          data-theme="fresh"
          aria-label={`Enlarge ${sort}: ${alt}`}
          onClick={() => onZoom(figure)}
        >
          <HelpPicture figure={figure} />
          <span className="pv-help-enlarge" aria-hidden="true">
            <ZoomIn /> Enlarge
          </span>
        </button>
      ) : (
        <div className="pv-help-large" data-theme="fresh">
          <HelpPicture figure={figure} />
        </div>
      )}
      <figcaption>{caption}</figcaption>
      <HelpFigureKey figure={figure} />
    </figure>
  );
}

/** What each number of a picture stands for. */
export function HelpFigureKey({ figure: { callouts } }: { figure: HelpFigure }) {
  if (callouts.length === 0) return null;
  return (
    <ol className="pv-help-key">
      {callouts.map(({ number, label }) => (
        <li key={number}>
          <span className="pv-help-number">{number}</span>
          {label}
        </li>
      ))}
    </ol>
  );
}

/** Its place is kept while it loads. Without a network, that says what it shows. */
export function HelpPicture({ figure }: { figure: HelpFigure }) {
  const { src, alt, width, height, callouts } = figure;
  const [state, setState] = useState<"loading" | "shown" | "missing">("loading");
  if (state === "missing") {
    return (
      <span className="pv-help-missing" style={{ inlineSize: width, aspectRatio: `${width} / ${height}` }}>
        {alt}
      </span>
    );
  }
  return (
    <>
      <img
        src={`${src}?v=${HELP_FIGURE_VERSION}`}
        alt={alt}
        width={width}
        height={height}
        loading="lazy"
        onLoad={() => setState("shown")}
        onError={() => setState("missing")}
      />
      {state === "shown" &&
        callouts.map(({ number, x, y }) => (
          <span
            key={number}
            className="pv-help-marker"
            aria-hidden="true"
            style={{ insetInlineStart: keepInside(x), insetBlockStart: keepInside(y) }}
          >
            {number}
          </span>
        ))}
    </>
  );
}

/** Half a marker from the edge at least: a small picture would cut it off. */
function keepInside(percent: number): string {
  return `clamp(13px, ${percent}%, 100% - 13px)`;
}
