/*
 * Decides from whatever a failed AI request left behind whether to stop, try again or wait.
 * Explicit flags count first, then the failure's category, and only then the wording of its
 * message. Fatal is settled before transient, so a classification is never both. The waiting time
 * is read separately and may accompany a fatal failure too.
 */
import { isFiniteNumber, isRecord, isText, membersOf } from "../../base/guards";

/** What one failed request means for those that would follow. */
export interface AiFailureClassification {
  /** Every other request would fail in the same way. */
  readonly fatal: boolean;
  /** Worth another try. */
  readonly transient: boolean;
  readonly retryAfterSeconds?: number;
  /**
   * True only for a delay above zero: a named delay of 0 is passed on but starts no cooldown.
   */
  readonly cooldownActive: boolean;
}

const FATAL_CATEGORIES: readonly string[] = ["fatal-auth", "fatal-payment", "fatal-platform-quota"];
const FATAL_TEXT =
  /fatal-(?:auth|payment|platform-quota)|\bstatus 40[123]\b|unauthori[sz]ed|invalid api key|authentication failed|rejected this device's ai connection|payment required|requires available account credit|insufficient (?:credit|balance)|platform quota|account quota|account usage limit has been reached|monthly usage limit|daily usage limit|key usage limit|insufficient_quota/i;
/**
 * Broad on purpose of catching wording such as "network" or "connection", so it is tested only
 * after the fatal wording has been ruled out.
 */
const TRANSIENT_TEXT =
  /resource.?exhausted|provider returned error|request failed|temporar(?:y|ily)|timeout|timed out|rate.?limit|too many requests|overload|unavailable|network|fetch|connection|gateway|\b(?:408|409|429|5\d\d)\b/i;
const RATE_LIMIT_TEXT = /resource.?exhausted|rate.?limit|too many requests|\bstatus 429\b/i;
const DEFAULT_RETRY_SECONDS = 30;

/** Judges an error, a text, or the result record of a request that failed. */
export function classifyAiRequestFailure(failure: unknown): AiFailureClassification {
  const fatal = isFatalAiFailure(failure);
  const transient = !fatal && isTransientAiFailure(failure);
  // Needs the verdict on transience, because the default delay is given only to transient
  // failures.
  const retryAfterSeconds = readRetryDelay(failure, transient);
  return {
    fatal,
    transient,
    ...(retryAfterSeconds !== undefined && { retryAfterSeconds }),
    cooldownActive: (retryAfterSeconds ?? 0) > 0,
  };
}

export function isFatalAiFailure(failure: unknown): boolean {
  const { fatal } = membersOf(failure);
  if (typeof fatal === "boolean") return fatal;
  const category = readFailureCategory(failure);
  // The category "transient-provider" keeps a message with fatal wording from counting as fatal.
  // Without a known category the text decides: "status 402" is fatal, "status 429" isn't.
  return FATAL_CATEGORIES.includes(category) || (category !== "transient-provider" && FATAL_TEXT.test(textOf(failure)));
}

function isTransientAiFailure(failure: unknown): boolean {
  const { transient } = membersOf(failure);
  if (typeof transient === "boolean") return transient;
  const category = readFailureCategory(failure);
  if (category === "transient-provider") return true;
  const text = textOf(failure);
  return !FATAL_CATEGORIES.includes(category) && !FATAL_TEXT.test(text) && TRANSIENT_TEXT.test(text);
}

/**
 * The failure's own category wins over the one on its nested error. Empty when neither is a text.
 */
export function readFailureCategory(failure: unknown): string {
  const { category, error } = membersOf(failure);
  const own = isText(category) ? category : membersOf(error).category;
  return isText(own) ? own : "";
}

/**
 * An Error gives its message, a text itself, and a record the text or Error under its error
 * member. Anything else gives an empty text.
 */
function textOf(failure: unknown): string {
  if (failure instanceof Error) return failure.message;
  const text = isText(failure) ? failure : membersOf(failure).error;
  return text instanceof Error ? text.message : isText(text) ? text : "";
}

function readRetryDelay(failure: unknown, transient: boolean): number | undefined {
  const named = readNamedDelay(failure);
  // A named delay is rounded up and never negative: 1.2 becomes 2, and -5 becomes 0.
  if (named !== undefined) return Math.max(0, Math.ceil(named));
  const text = textOf(failure);
  const told = /\bretry after (\d+)s\b/i.exec(text);
  if (told) return Number(told[1]);
  // "Too many requests" without a number gives 30 seconds, but "retry after 12s" has already
  // returned 12 above. A timeout is transient yet gets no delay, as it isn't a rate limit.
  return transient && RATE_LIMIT_TEXT.test(text) ? DEFAULT_RETRY_SECONDS : undefined;
}

/**
 * Looks at the failure first and then inward through nested errors, so the outermost finite number
 * wins.
 */
function readNamedDelay(failure: unknown): number | undefined {
  const { retryAfterSeconds, error } = membersOf(failure);
  if (isFiniteNumber(retryAfterSeconds)) return retryAfterSeconds;
  return isRecord(error) ? readNamedDelay(error) : undefined;
}
