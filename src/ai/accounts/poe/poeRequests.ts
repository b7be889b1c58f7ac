import {
  isBoolean,
  isFilledText,
  isFiniteNumber,
  isOneOf,
  isRecord,
  isText,
  membersOf,
  type PlainRecord,
  parseJson,
} from "../../../base/guards";
import { isTimeout, withTimeLimit } from "../../../base/timeLimit";
import { fetchFromReader } from "../accountRequests";

const POE_READER_ENDPOINT = "/api/user-ai/poe-reader";
const LONGEST_REQUEST_MS = 15_000;
const LONGEST_MESSAGE = 300;

/** The user's own Poe account, which reads photos for nothing. */
export interface PoeReaderStatus {
  readonly supported: boolean;
  readonly connected: boolean;
  /** When its sign-in runs out, in milliseconds since 1970. */
  readonly expiresAt?: number;
  readonly authorization?: PoeReaderAuthorization;
}

/** A sign-in on Poe's own page, under way or just over. */
interface PoeReaderAuthorization {
  readonly id: string;
  readonly status: "waiting" | "complete" | "failed";
  readonly expiresAt: number;
  readonly message?: string;
}

interface PoeFailure {
  readonly kind: string;
  readonly code: string;
  readonly message: string;
  readonly httpStatus?: number;
}

export class PoeReaderError extends Error {
  override readonly name = "PoeReaderError";
  readonly kind: string;
  readonly code: string;
  readonly httpStatus?: number;
  constructor({ kind, code, message, httpStatus }: PoeFailure) {
    super(message);
    this.kind = kind;
    this.code = code;
    this.httpStatus = httpStatus;
  }
}

export const UNREADABLE: PoeFailure = {
  kind: "unavailable",
  code: "invalid-response",
  message: "Provendi could not read the Poe response.",
};
const CANCELLED: PoeFailure = { kind: "cancelled", code: "read-cancelled", message: "Poe request cancelled." };
const TOO_SLOW: PoeFailure = {
  kind: "unavailable",
  code: "timeout",
  message: "Provendi timed out waiting for Poe.",
};
const UNREACHABLE: PoeFailure = {
  kind: "unavailable",
  code: "network",
  message: "Provendi could not reach the Poe reader.",
};

/** What a server without this reader answers comes to. */
const UNSUPPORTED: PlainRecord = { supported: false, connected: false };

interface RequestOptions {
  readonly body?: object;
  readonly signal?: AbortSignal;
  readonly longestMs?: number;
  /** Whether a server without this reader is a good answer. It is for whoever only asks. */
  readonly mayBeMissing?: boolean;
}

export async function sendPoeReaderRequest(options: RequestOptions): Promise<PlainRecord> {
  const { body, signal, longestMs = LONGEST_REQUEST_MS, mayBeMissing = !body } = options;
  try {
    return await withTimeLimit(longestMs, signal, async (ending) => {
      const response = await fetchFromReader(POE_READER_ENDPOINT, body, ending);
      const answer = parseJson(await response.text());
      const isMissing = mayBeMissing && isOneOf(response.status, [403, 404, 405]);
      if (isMissing && !(isRecord(answer) && answer.protocolVersion === 1)) return UNSUPPORTED;
      return readAnswer(answer, response);
    });
  } catch (error) {
    if (error instanceof PoeReaderError) throw error;
    if (signal?.aborted) throw new PoeReaderError(CANCELLED);
    throw new PoeReaderError(isTimeout(error) ? TOO_SLOW : UNREACHABLE);
  }
}

function readAnswer(answer: unknown, { ok, status }: Response): PlainRecord {
  if (!isRecord(answer) || answer.protocolVersion !== 1) throw new PoeReaderError(UNREADABLE);
  if (answer.ok === false && isRecord(answer.error)) {
    const { kind, code, message, httpStatus } = answer.error;
    if (!isText(kind) || !isText(code) || !isFilledText(message)) throw new PoeReaderError(UNREADABLE);
    throw new PoeReaderError({
      kind,
      code,
      message: message.trim().slice(0, LONGEST_MESSAGE),
      httpStatus: isFiniteNumber(httpStatus) ? httpStatus : status,
    });
  }
  if (!ok || answer.ok !== true) throw new PoeReaderError(UNREADABLE);
  return answer;
}

export function parsePoeReaderStatus(answer: PlainRecord, now = Date.now()): PoeReaderStatus {
  const { supported, connected } = answer;
  if (!isBoolean(supported) || !isBoolean(connected) || (connected && !supported)) {
    throw new PoeReaderError(UNREADABLE);
  }
  const expiresAt = readTime(answer.expiresAt);
  const authorization = parseAuthorization(answer.authorization ?? undefined, now);
  return {
    supported,
    connected: connected && !(expiresAt !== undefined && expiresAt <= now),
    ...(expiresAt !== undefined && { expiresAt }),
    ...(authorization && { authorization }),
  };
}

function parseAuthorization(value: unknown, now: number): PoeReaderAuthorization | undefined {
  if (value === undefined) return undefined;
  const { id, status, message, ...rest } = membersOf(value);
  const expiresAt = readTime(rest.expiresAt);
  const isKnown = isOneOf(status, ["waiting", "complete", "failed"]);
  if (!isText(id) || !id || !isKnown || expiresAt === undefined) throw new PoeReaderError(UNREADABLE);
  if (status === "waiting" && expiresAt <= now) {
    const over = "Poe sign-in expired. Connect again to try a new sign-in.";
    return { id, status: "failed", expiresAt, message: over };
  }
  return { id, status, expiresAt, ...(isText(message) && { message: message.trim().slice(0, LONGEST_MESSAGE) }) };
}

/** Poe's own times may come as texts. */
function readTime(value: unknown): number | undefined {
  const time = isText(value) ? Date.parse(value) : value;
  return isFiniteNumber(time) && time > 0 ? time : undefined;
}
