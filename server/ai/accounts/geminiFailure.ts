/*
 * Turns a refused answer from Google into a UserAiError. The HTTP status, the error's own status
 * and the reasons in its details choose one entry of a fixed table, and the waiting time is read
 * apart from that. The two are then joined, so a retry time can go with any of the failures.
 */
import { UserAiError, type UserAiFailureInfo } from "../../../src/ai/accounts/accountFailure";
import { isRecord, isText, membersOf, type PlainRecord } from "../../../src/base/guards";

/** What Google's refusals come to. None of its own words are passed on: they may hold the user's code. */
export function readGeminiFailure(status: number, body: unknown, retryAfter: string | null, now: number): UserAiError {
  const error = membersOf(membersOf(body).error);
  const details = Array.isArray(error.details) ? error.details.filter(isRecord) : [];
  const retryAt = readRetryTime(details, retryAfter, now);
  // A retry time makes even a busy service's failure a lasting one for `lastingError`, so the
  // member is left out where no time is known.
  const times = retryAt === undefined ? {} : { retryAt };
  const info = chooseFailure(status, error, details);
  return new UserAiError({ ...info, provider: "gemini", httpStatus: status, ...times });
}

function chooseFailure(status: number, error: PlainRecord, details: readonly PlainRecord[]): UserAiFailureInfo {
  const reasons = details.map(({ reason }) => reason);
  // This comes first because Google refuses an unknown key with status 400 as well. Further down,
  // that would be told as a fault of the photos.
  if (status === 401 || reasons.includes("API_KEY_INVALID")) return FAILURES.code;
  if (status === 403) return FAILURES.permission;
  if (status === 429) return FAILURES.limit;
  if (status === 404) return FAILURES.model;
  if (error.status === "FAILED_PRECONDITION") return FAILURES.billing;
  // What is left falls in two: 503 is busy, while a plain 400 is put down to the photos.
  return status >= 500 || status === 408 ? FAILURES.busy : FAILURES.photos;
}

const FAILURES = {
  code: {
    kind: "authentication",
    code: "code-refused",
    message: "Google did not accept this code. Copy your code on Google's page again, then connect Gemini anew.",
  },
  permission: {
    kind: "authentication",
    code: "permission-refused",
    message: "Google does not let this code use Gemini. Check the account and its project on Google's page.",
  },
  limit: {
    kind: "limit",
    code: "allowance-used",
    message: "Gemini's allowance for this account has been used for now. Your photos are saved.",
  },
  model: {
    kind: "unavailable",
    code: "model-missing",
    message: "Gemini no longer offers this model. Try again.",
  },
  billing: {
    kind: "billing",
    code: "billing-required",
    message: "Google asks for a billing account before it reads with this code. Check the project on Google's page.",
  },
  busy: {
    kind: "unavailable",
    code: "provider-busy",
    message: "Gemini is busy right now. Your photos are saved. Try again soon.",
  },
  photos: {
    kind: "invalid-input",
    code: "photos-refused",
    message: "Gemini could not open these photos. Your photos are saved.",
  },
} as const satisfies Record<string, UserAiFailureInfo>;

/** Google says it as "34s" among the details, and other servers on the way in a header. */
function readRetryTime(details: readonly PlainRecord[], retryAfter: string | null, now: number): number | undefined {
  // The details go before the header. "34.2s" parses as 34.2 and gives `now` + 34200. A header
  // that holds a date instead of seconds parses as NaN, and then, as with zero, no time is told.
  const told = details.map(({ retryDelay }) => retryDelay).find(isText) ?? retryAfter ?? "";
  const seconds = Number.parseFloat(told);
  return seconds > 0 ? now + Math.ceil(seconds * 1000) : undefined;
}
