import { ExternalLink } from "lucide-react";
import { AvailabilityChip, type ChipTone, SecondaryButton, SectionCard } from "../../shell/ui";
import {
  countQaWarnings,
  formatIngredientQaWarning,
  formatParsedLine,
  formatTestedIngredient,
  type LinkTesterResult,
  listDoubtfulLines,
} from "../linkReport";

const TONES = new Map<string, ChipTone>([
  ["Success", "success"],
  ["Partial", "warning"],
  ["Failed", "danger"],
]);
const MOST_ROWS = 30;
const MOST_STEPS = 20;

const yesOrNo = (value: boolean) => (value ? "yes" : "no");

/** What the importer made of one link. */
export function LinkTestCard({ result }: { result: LinkTesterResult }) {
  const { url, frameworkEditUrl } = result;
  const facts = {
    "HTTP/status": result.httpStatus,
    Title: yesOrNo(result.titleFound),
    Image: yesOrNo(result.thumbnailFound),
    Ingredients: result.ingredientCount,
    Instructions: result.instructionCount,
    Servings: result.servingsFound ? result.servings : "no",
    Times: result.timesFound ? result.prepCookTime || "yes" : "no",
    Text: `${result.originalTextLength} chars`,
    Cleaned: `${result.cleanedTextLength} chars`,
    Junk: yesOrNo(result.junkTextDetected),
    "Importer QA": countQaWarnings(result),
  };
  return (
    <SectionCard>
      <small>
        {result.sourceDomain || "Unknown domain"} | {result.sourceType}
      </small>
      <h2 className="pv-section-title">{result.title || "Untitled import"}</h2>
      <a href={url} target="_blank" rel="noreferrer">
        {url}
      </a>
      <div>
        <AvailabilityChip
          label={`${result.status} ${result.confidenceScore}`}
          tone={TONES.get(result.status) ?? "info"}
        />
      </div>
      {/* Why it failed is what a developer looks for first. */}
      {result.warnings.map((warning) => (
        <p key={warning}>{warning}</p>
      ))}
      <ul>
        {Object.entries(facts).map(([name, value]) => (
          <li key={name}>
            {name}: {value}
          </li>
        ))}
      </ul>
      <Preview result={result} />
      {frameworkEditUrl && (
        <SecondaryButton onClick={() => location.assign(frameworkEditUrl)}>
          <ExternalLink />
          Open in Provendi Review
        </SecondaryButton>
      )}
    </SectionCard>
  );
}

function Preview({ result }: { result: LinkTesterResult }) {
  return (
    <details className="pv-details">
      <summary>Extracted preview</summary>
      <div className="pv-details-body">
        <h3>Ingredients</h3>
        <ul>
          {result.ingredients.slice(0, MOST_ROWS).map((row, index) => (
            <li key={index}>{formatTestedIngredient(row)}</li>
          ))}
        </ul>
        <h3>Method</h3>
        <ol>
          {result.instructions.slice(0, MOST_STEPS).map((step, index) => (
            <li key={index}>{step}</li>
          ))}
        </ol>
        <h3>Original imported text excerpt</h3>
        <p>{result.originalImportedTextExcerpt || "No imported text captured."}</p>
        <h3>Cleaned text excerpt</h3>
        <p>{result.cleanedImportedTextExcerpt || "No cleaned text captured."}</p>
        <h3>Warnings</h3>
        <ul>
          {result.warnings.map((warning) => (
            <li key={warning}>{warning}</li>
          ))}
        </ul>
        <h3>Importer QA</h3>
        {listDoubtfulLines(result)
          .slice(0, MOST_ROWS)
          .map((line, index) => (
            <div key={index}>
              <strong>{line.originalIngredientLine}</strong>
              <div>Parsed: {formatParsedLine(line)}</div>
              <div>
                Normalized: {line.normalizedIdentity || "None"}; All ingredients / Pantry match:{" "}
                {line.pantryMatchStatus}
              </div>
              <div>Warnings: {line.warnings.map(formatIngredientQaWarning).join("; ")}</div>
            </div>
          ))}
      </div>
    </details>
  );
}
