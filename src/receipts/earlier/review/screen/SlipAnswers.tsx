import { memo, useMemo, useState } from "react";
import { ComparedField } from "../../../../products/screen/ComparedField";
import { Notice } from "../../../../shell/ui";
import type { TillSlipRecognitionLine } from "../../../text/slipTextRecords";
import { formatTripTime } from "../../../trips/screen/tripTexts";
import type { HeadField, ReadValue, RowField } from "../changeSlip";
import { formatComparedValue, HEAD_FIELDS, listDisagreements, ROW_FIELDS } from "../compare/comparedFields";
import { groupRows, type RowGroup } from "../compare/groupRows";
import type { SlipAnswer } from "../compare/slipAnswer";
import type { ReviewedSlip } from "../slipRecords";

export interface SlipUses {
  readonly onUseHead: (name: HeadField, value: ReadValue) => void;
  /** A product that the slip doesn't have becomes a row under this id. */
  readonly onUseRow: (rowId: string, name: RowField, value: ReadValue, from: TillSlipRecognitionLine) => void;
}

type SlipAnswersProps = SlipUses & {
  /** The slip as it was at first. It doesn't follow what is taken. */
  original: ReviewedSlip;
  answers: readonly SlipAnswer[];
  disabled: boolean;
  hasPhotos: boolean;
  say: (status: string) => void;
};

const ORIGINAL = "Original receipt draft";

/** The slip's first draft beside all that others have read, field by field. */
export const SlipAnswers = memo(function SlipAnswers(props: SlipAnswersProps) {
  const { original, answers, disabled, hasPhotos, say, onUseHead, onUseRow } = props;
  const read = useMemo(() => answers.filter(({ recognition }) => recognition), [answers]);
  const readings = useMemo(() => read.map(({ recognition }) => recognition!), [read]);
  const groups = useMemo(() => groupRows(original.lines, readings), [original, readings]);
  const checks = useMemo(
    () => [
      ...listDisagreements(original, readings),
      ...read.flatMap(({ providerName, validation }) =>
        (validation?.warnings ?? []).map((warning) => `${providerName}: ${warning}`),
      ),
    ],
    [original, readings, read],
  );
  const [used, setUsed] = useState<ReadonlyMap<string, number>>(new Map());
  const nameOf = (reader: number) => `AI result ${reader + 1} · ${read[reader]!.providerName}`;
  const take = (field: string, at: number, message: string) => {
    setUsed((before) => new Map(before).set(field, at));
    say(message);
  };
  const hasNoText = hasPhotos && original.lines.every(({ kind }) => kind !== "product");
  return (
    <>
      <h4 className="pv-group-title">Field-by-field receipt comparison</h4>
      <p className="pv-card-subtitle">
        The original receipt draft is red and always appears first. Recognition sources and any workflow defaults are
        listed above this panel. Every original and AI value has its own Use button; choose each field yourself.
        {hasNoText &&
          " This till-slip scan has no detected product text. Red original draft values show Not detected; Use keeps or restores that field as blank."}
      </p>
      {checks.length > 0 && (
        <Notice role="note" tone="warning">
          <div className="pv-review-problems">
            <strong>Recorded comparison checks</strong>
            <ul>
              {checks.map((check) => (
                <li key={check}>{check}</li>
              ))}
            </ul>
          </div>
        </Notice>
      )}
      {readings.length > 0 &&
        HEAD_FIELDS.map(([name, label]) => (
          <ComparedField
            key={name}
            label={label}
            disabled={disabled}
            used={used.get(name)}
            own={{
              text: formatComparedValue(name, original[name], original.currency),
              source: ORIGINAL,
              useLabel: `Use original receipt draft ${label}`,
            }}
            others={readings.map((reading, reader) => ({
              text: formatComparedValue(name, reading[name], reading.currency),
              source: nameOf(reader),
              useLabel: `Use ${read[reader]!.providerName} ${label}`,
            }))}
            onUse={(at) => {
              onUseHead(name, at === 0 ? original[name] : readings[at - 1]![name]);
              const source = at === 0 ? "original receipt draft" : read[at - 1]!.providerName;
              take(name, at, `${source} ${label} was copied into the editable till-slip review.`);
            }}
          />
        ))}
      {readings.length > 0 &&
        groups.map((group, at) => (
          <ComparedRow
            key={group.id}
            group={group}
            number={at + 1}
            isOpenFirst={at === 0}
            nameOf={nameOf}
            disabled={disabled}
            used={used}
            onUse={onUseRow}
            onTake={take}
          />
        ))}
      {answers
        .filter(({ status }) => status === "failure")
        .map(({ id, providerName, error }) => (
          <Notice key={id} role="note" tone="info">
            <div>
              <strong>{providerName} could not be used</strong>
              <p>{error || "This AI result could not be read."}</p>
            </div>
          </Notice>
        ))}
      <details className="pv-details">
        <summary>Recorded AI answers and failures ({answers.length})</summary>
        <div className="pv-details-body">
          {answers.map((answer) => (
            <RecordedAnswer key={answer.id} answer={answer} />
          ))}
        </div>
      </details>
    </>
  );
});

function RecordedAnswer({ answer }: { answer: SlipAnswer }) {
  const { providerName, status, recordedAt, requestedModelId, actualModelId, rawResponse } = answer;
  const [isOpen, setOpen] = useState(false);
  const outcome = status === "success" ? "answer recorded" : "failure recorded";
  return (
    <details className="pv-details" onToggle={(event) => setOpen(event.currentTarget.open)}>
      <summary>
        {providerName} · {outcome} · {formatTripTime(recordedAt)}
      </summary>
      {isOpen && (
        <>
          <p className="pv-card-subtitle">
            Requested: {requestedModelId || "manual website"}
            {actualModelId && ` · Answered by: ${actualModelId}`}
          </p>
          <pre className="pv-review-text">{rawResponse || "No answer body was returned."}</pre>
        </>
      )}
    </details>
  );
}

type ComparedRowProps = {
  group: RowGroup;
  number: number;
  isOpenFirst: boolean;
  nameOf: (reader: number) => string;
  disabled: boolean;
  used: ReadonlyMap<string, number>;
  onUse: SlipUses["onUseRow"];
  onTake: (field: string, at: number, message: string) => void;
};

/** One product. A slip may have many, so its fields are drawn once it unfolds. */
function ComparedRow({ group, number, isOpenFirst, nameOf, disabled, used, onUse, onTake }: ComparedRowProps) {
  const [isOpen, setOpen] = useState(isOpenFirst);
  const { row, answers } = group;
  const title = row?.description || answers[0]?.line.description || "Not detected";
  return (
    <details className="pv-details" open={isOpen} onToggle={(event) => setOpen(event.currentTarget.open)}>
      <summary>
        Product line {number}: {title}
      </summary>
      <div className="pv-details-body">
        {isOpen &&
          ROW_FIELDS.map(([name, label]) => {
            const field = `${group.id} ${name}`;
            return (
              <ComparedField
                key={name}
                label={label}
                disabled={disabled}
                used={used.get(field)}
                own={{
                  text: formatComparedValue(name, row?.[name]),
                  source: ORIGINAL,
                  useLabel: `Use original receipt draft product ${number} ${label}`,
                }}
                others={answers.map(({ reader, line }) => ({
                  text: formatComparedValue(name, line[name]),
                  source: nameOf(reader),
                  useLabel: `Use ${nameOf(reader)} product ${number} ${label}`,
                }))}
                onUse={(at) => {
                  const from = at === 0 ? (row ?? answers[0]!.line) : answers[at - 1]!.line;
                  const value = at === 0 ? row?.[name] : answers[at - 1]!.line[name];
                  onUse(row?.id ?? `receipt-ai-line:${group.id}`, name, value, from as TillSlipRecognitionLine);
                  const source = at === 0 ? "original receipt draft" : nameOf(answers[at - 1]!.reader);
                  onTake(
                    field,
                    at,
                    at === 0 && value === undefined
                      ? `The original receipt draft did not detect ${label.toLowerCase()}; this field is now blank.`
                      : `${source} product ${number} ${label} was copied into the editable till-slip review.`,
                  );
                }}
              />
            );
          })}
      </div>
    </details>
  );
}
