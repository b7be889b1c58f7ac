import { normalizeTillSlipRecognition } from "../../../../ai/reading/receipts/slipAnswer";
import {
  isBoolean,
  isFilledText,
  isFiniteNumber,
  isOneOf,
  isRecord,
  isText,
  membersOf,
  type PlainRecord,
} from "../../../../base/guards";
import { compareCodeUnits } from "../../../../base/order";
import { withoutAbsent } from "../../../../base/recordFields";
import { UNKNOWN_TIME } from "../../../../base/unknownTime";
import type { TillSlipRecognition } from "../../../text/slipTextRecords";
import type { AnswerCounts } from "./countAnswer";

/** What one model or website has said of a slip, or why it has said nothing. */
export interface SlipAnswer {
  readonly id: string;
  /** The slip under review. */
  readonly reviewKey: string;
  /** What exactly was shown to it. */
  readonly evidenceFingerprint: string;
  readonly source: "openrouter" | "manual-website";
  readonly providerId: string;
  readonly providerName: string;
  readonly providerUrl?: string;
  readonly requestedModelId: string;
  /** Empty where nobody knows who answered. */
  readonly actualModelId: string;
  readonly status: "success" | "failure";
  readonly recordedAt: string;
  readonly rawResponse: string;
  readonly recognition?: TillSlipRecognition;
  readonly validation?: AnswerCounts;
  readonly error?: string;
  /** No other model needs to be asked after it. */
  readonly fatal?: boolean;
  readonly transient?: boolean;
}

/** All answers to the same slip and the same evidence, the oldest first. */
export interface SlipAnswers {
  readonly reviewKey: string;
  readonly evidenceFingerprint: string;
  readonly updatedAt: string;
  readonly results: readonly SlipAnswer[];
}

const MOST_SLIPS = 12;
const MOST_ANSWERS = 64;
const MOST_CHARACTERS = 3_500_000;

/** The newest of them, as far as there is room. */
export function keepWithinLimits(slips: readonly SlipAnswers[]): readonly SlipAnswers[] {
  const kept = slips
    .toSorted((a, b) => compareCodeUnits(b.updatedAt, a.updatedAt))
    .slice(0, MOST_SLIPS)
    .map((slip) => ({
      ...slip,
      results: slip.results.toSorted((a, b) => compareCodeUnits(a.recordedAt, b.recordedAt)).slice(-MOST_ANSWERS),
    }));
  const lengths = kept.map((slip) => JSON.stringify(slip).length);
  let length = lengths.reduce((sum, own) => sum + own, 0);
  while (length > MOST_CHARACTERS && kept.length > 1) {
    length -= lengths[kept.length - 1]!;
    kept.pop();
  }
  const [newest] = kept;
  if (!newest || length <= MOST_CHARACTERS) return kept;
  const results = [...newest.results];
  while (length > MOST_CHARACTERS && results.length > 1) length -= JSON.stringify(results.shift()).length + 1;
  return [{ ...newest, results }];
}

/** What an earlier version had kept, all in one text. */
export function readEarlierAnswers(value: unknown, now = new Date().toISOString()): readonly SlipAnswers[] {
  const { receipts } = membersOf(value);
  return (Array.isArray(receipts) ? receipts : []).filter(isRecord).flatMap((slip): SlipAnswers[] => {
    const { reviewKey, evidenceFingerprint, updatedAt, results } = slip;
    if (!isFilledText(reviewKey) || !isFilledText(evidenceFingerprint) || !Array.isArray(results)) return [];
    const answers = results.flatMap((answer) => readAnswer(membersOf(answer), now) ?? []);
    const since = isFilledText(updatedAt) ? updatedAt : UNKNOWN_TIME;
    return [{ reviewKey, evidenceFingerprint, updatedAt: since, results: answers }];
  });
}

function readAnswer(answer: PlainRecord, now: string): SlipAnswer | undefined {
  const { reviewKey, evidenceFingerprint, source, status, recognition, fatal, transient } = answer;
  if (!isFilledText(reviewKey) || !isFilledText(evidenceFingerprint)) return undefined;
  if (!isOneOf(source, ["openrouter", "manual-website"]) || !isOneOf(status, ["success", "failure"])) return undefined;
  const text = (name: keyof SlipAnswer, longest: number) => {
    const value = answer[name];
    return isText(value) ? value.slice(0, longest) : "";
  };
  const recordedAt = text("recordedAt", 40) || now;
  return withoutAbsent<SlipAnswer>({
    id: text("id", 260) || `${source}:${recordedAt}`,
    reviewKey,
    evidenceFingerprint,
    source,
    providerId: text("providerId", 180),
    providerName: text("providerName", 240),
    providerUrl: text("providerUrl", 2000) || undefined,
    requestedModelId: text("requestedModelId", 240),
    actualModelId: text("actualModelId", 240),
    status,
    recordedAt,
    rawResponse: text("rawResponse", 98_304),
    recognition: status === "success" ? normalizeTillSlipRecognition(recognition) : undefined,
    validation: isRecord(answer.validation) ? readCounts(answer.validation) : undefined,
    error: text("error", 1000) || undefined,
    fatal: isBoolean(fatal) ? fatal : undefined,
    transient: isBoolean(transient) ? transient : undefined,
  });
}

function readCounts(counts: PlainRecord): AnswerCounts {
  const number = (value: unknown) => (isFiniteNumber(value) ? value : null);
  const count = (value: unknown) => Math.max(0, Math.round(number(value) ?? 0));
  const flag = (value: unknown) => (isBoolean(value) ? value : null);
  const warnings = Array.isArray(counts.warnings) ? counts.warnings.filter(isFilledText) : [];
  return {
    reportedProductCount: number(counts.reportedProductCount),
    parsedProductCount: count(counts.parsedProductCount),
    pricedProductCount: count(counts.pricedProductCount),
    lineTotalSum: number(counts.lineTotalSum),
    receiptTotal: number(counts.receiptTotal),
    productCountMatches: flag(counts.productCountMatches),
    lineTotalMatchesReceiptTotal: flag(counts.lineTotalMatchesReceiptTotal),
    warnings: warnings.slice(0, 20).map((warning) => warning.slice(0, 1000)),
  };
}
