import { ZoomIn } from "lucide-react";
import { useState } from "react";
import type { HelpFigure } from "../helpContent";
import "./help.css";

type HelpFigureViewProps = { figure: HelpFigure; onZoom?: (figure: HelpFigure) => void };

/** A picture with its numbers, and what each of them stands for. */
export function HelpFigureView({ figure, onZoom }: HelpFigureViewProps) {
  const { alt, caption, callouts } = figure;
  return (
    <figure className="pv-help-figure">
      {onZoom ? (
        <button
          type="button"
          className="pv-help-picture"
          data-theme="fresh"
          aria-label={`Enlarge picture: ${alt}`}
          onClick={() => onZoom(figure)}
        >
          <Picture figure={figure} />
          <span className="pv-help-enlarge" aria-hidden="true">
            <ZoomIn /> Enlarge
          </span>
        </button>
      ) : (
        <div className="pv-help-large" data-theme="fresh">
          <Picture figure={figure} />
        </div>
      )}
      <figcaption>{caption}</figcaption>
      {callouts.length > 0 && (
        <ol className="pv-help-key">
          {callouts.map(({ number, label }) => (
            <li key={number}>
              <span className="pv-help-number">{number}</span>
              {label}
            </li>
          ))}
        </ol>
      )}
    </figure>
  );
}

/** Without a network its place says what it shows. */
function Picture({ figure: { src, alt, width, height, callouts } }: { figure: HelpFigure }) {
  const [state, setState] = useState<"loading" | "shown" | "missing">("loading");
  if (state === "missing") return <span className="pv-help-missing">{alt}</span>;
  return (
    <>
      <img
        src={src}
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
            style={{ insetInlineStart: `${x}%`, insetBlockStart: `${y}%` }}
          >
            {number}
          </span>
        ))}
    </>
  );
}
