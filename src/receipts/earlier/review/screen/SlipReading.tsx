import { Notice } from "../../../../shell/ui";
import type { ReadingReport } from "../openSlip";

/** How the slip was read, and who has told each of its fields. */
export function SlipReading({ report }: { report: ReadingReport }) {
  const { status, isDoubtful, ownText, phoneText, sources } = report;
  const texts = [
    ["Show AI reading", ownText],
    ["Show separate Android OCR text", phoneText],
  ] as const;
  return (
    <div>
      <Notice role="note" tone={isDoubtful ? "warning" : "success"}>
        {status}
      </Notice>
      {sources.length > 0 && (
        <details className="pv-details">
          <summary>Recognition source for each draft field</summary>
          <dl className="pv-facts">
            {sources.map(([label, source]) => (
              <div key={label}>
                <dt>{label}</dt>
                <dd>{source}</dd>
              </div>
            ))}
          </dl>
        </details>
      )}
      {texts.map(([label, text]) =>
        text ? (
          <details key={label} className="pv-details">
            <summary>{label}</summary>
            <pre className="pv-review-text">{text}</pre>
          </details>
        ) : null,
      )}
    </div>
  );
}
