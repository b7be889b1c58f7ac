/*
 * Checks the reader's answers and turns them into DriveReaderStatus, the shape that the other
 * modules work with. An answer whose version, support flag or connection state can't be understood
 * is refused as a whole. A malformed sign-in, operation or recovery is left out instead, so
 * callers must expect these to be missing. Texts are cut to a length and get a fallback, and
 * numbers fall back to zero. The words for a failure come from driveFailure and not from the
 * answer.
 */
import {
  isBoolean,
  isFiniteNumber,
  isOneOf,
  isRecord,
  isText,
  membersOf,
  type PlainRecord,
} from "../../../base/guards";
import { LONGEST_TRANSCRIPTION } from "../transcription";
import { type DriveOperationStatus, describeDriveReadFailure, normalizeDriveReaderCode } from "./driveFailure";

/** The reader that works through the user's own Google Drive, as it stands now. */
export interface DriveReaderStatus {
  /**
   * False means that there is no reader here at all, which differs from one that is merely signed
   * out.
   */
  readonly supported: boolean;
  /** Nothing of it is left on this device. */
  readonly erased?: true;
  /** What it has to clean up can't be read any more: erasing it takes another confirmation. */
  readonly requiresUnverifiedCleanupConfirmation?: true;
  /** It can look for a temporary document without another sign-in. */
  readonly recoveryConnectionReady?: true;
  readonly connection: DriveReaderConnection;
  /**
   * Missing as well when the answer's sign-in was malformed, which ends the polling for it.
   */
  readonly authorization?: DriveReaderAuthorization;
  /** The latest reading, or the one that was asked for. */
  readonly operation?: DriveReaderOperation;
}

export interface DriveReaderConnection {
  readonly state: (typeof CONNECTION_STATES)[number];
  readonly message: string;
  /** Whether the account was seen to read photos. */
  readonly capabilityVerified: boolean;
  /**
   * Empty if the answer had no text as its id, and then canDriveConnectionRead refuses the
   * connection.
   */
  readonly id: string;
}

interface DriveReaderAuthorization {
  readonly id: string;
  readonly status: "waiting" | "complete" | "failed" | "cancelled";
  readonly message: string;
}

interface DriveReaderOperation {
  readonly id: string;
  /**
   * Decides which other fields can be there: rawText with "complete", error with the three
   * unsuccessful endings, recovery with "recovery-required".
   */
  readonly status: DriveOperationStatus;
  /**
   * Any text up to 80 characters. DriveReadFailure compares it with the known stages.
   */
  readonly stage: string;
  readonly message: string;
  /** Only once the temporary documents are gone. */
  readonly rawText?: string;
  /**
   * This and the two counts below are 0 when the answer has no usable number, so 0 may also mean
   * unknown.
   */
  readonly elapsedMs: number;
  readonly photosCompleted: number;
  readonly totalPhotos: number;
  readonly error?: { readonly code: string; readonly message: string };
  readonly recovery?: DriveReaderRecovery;
}

/** A temporary document that the user has to remove. */
export interface DriveReaderRecovery {
  readonly temporaryName: string;
  readonly message: string;
  /** Without it, only the user can tell that the document is gone. */
  readonly documentId?: string;
}

/**
 * A state that isn't listed makes the whole answer unreadable, so a new one must be added here
 * before the reader sends it.
 */
const CONNECTION_STATES = [
  "ready",
  "sign-in-required",
  "checking",
  "connecting",
  "unavailable",
  "recovery-required",
] as const;
const OPERATION_STATUSES = ["running", "complete", "failed", "cancelled", "recovery-required"] as const;
/**
 * Used both for reading a recovery and for confirming it, so a name that could be shown can also
 * be confirmed.
 */
export const LONGEST_TEMPORARY_NAME = 240;

/**
 * Stands in for an answer when a status request gets 404, 405 or 501, so callers needn't treat
 * that as an error.
 */
export const UNSUPPORTED_DRIVE_READER: DriveReaderStatus = {
  supported: false,
  connection: {
    state: "unavailable",
    message: "Google photo reading isn't offered here. An account under Connect to AI can read recipe photos.",
    capabilityVerified: false,
    id: "",
  },
};

/**
 * Wider than what deriveDriveReaderRequestId makes: capitals and any version digit pass, but the
 * fourth group must begin with 8, 9, a or b.
 */
export function isDriveRequestId(value: unknown): value is string {
  return isText(value) && /^[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[89ab][\da-f]{3}-[\da-f]{12}$/i.test(value);
}

/**
 * All three are needed: a ready connection may not yet have been seen to read photos, and without
 * an id it can't be compared with the approved one.
 */
export function canDriveConnectionRead({ state, capabilityVerified, id }: DriveReaderConnection): boolean {
  return state === "ready" && capabilityVerified && id !== "";
}

export function parseDriveReaderStatus(value: unknown): DriveReaderStatus {
  const answer = membersOf(value);
  const connection = membersOf(answer.connection);
  const { supported } = answer;
  const { state } = connection;
  // Both must match exactly, so a body that isn't JSON of this protocol fails here even if it came
  // with a successful HTTP status.
  const isKnown = answer.protocolVersion === 1 && answer.ok === true;
  if (!isKnown || !isBoolean(supported) || !isOneOf(state, CONNECTION_STATES)) {
    throw new Error("Google photo reading returned an unreadable status. Your photos are kept.");
  }
  const authorization = parseAuthorization(answer.authorization);
  const operation = parseOperation(answer.operation);
  // The flags are set for a true boolean and otherwise left out: 1 or "true" doesn't count.
  return {
    supported,
    ...(answer.erased === true && { erased: true }),
    ...(answer.requiresUnverifiedCleanupConfirmation === true && { requiresUnverifiedCleanupConfirmation: true }),
    ...(answer.recoveryConnectionReady === true && { recoveryConnectionReady: true }),
    connection: {
      state,
      message: readText(connection.message, "Checking Google connection…", 1000),
      capabilityVerified: connection.capabilityVerified === true,
      id: isText(connection.id) ? connection.id : "",
    },
    ...(authorization && { authorization }),
    ...(operation && { operation }),
  };
}

function parseAuthorization(value: unknown): DriveReaderAuthorization | undefined {
  if (!isRecord(value)) return undefined;
  const { id, status } = value;
  if (!isText(id) || !isOneOf(status, ["waiting", "complete", "failed", "cancelled"])) return undefined;
  return { id, status, message: readText(value.message, "", 1000) };
}

function parseOperation(value: unknown): DriveReaderOperation | undefined {
  if (!isRecord(value)) return undefined;
  const { id, status, rawText } = value;
  // Dropping the operation lets the rest of the status through. A reading that waits for it then
  // reports that its status was lost.
  if (!isDriveRequestId(id) || !isOneOf(status, OPERATION_STATUSES)) return undefined;
  // The reader may send null for no text, which is treated like a missing field.
  const hasText = rawText !== undefined && rawText !== null;
  if (hasText && !(isText(rawText) && rawText.length <= LONGEST_TRANSCRIPTION)) {
    throw new Error("Google returned text before cleanup was confirmed. Your photos are kept.");
  }
  // A code that comes with a running or complete reading is ignored.
  const hasFailed = status !== "running" && status !== "complete";
  const code = hasFailed && isRecord(value.error) ? normalizeDriveReaderCode(value.error.code) : undefined;
  const recovery = status === "recovery-required" ? parseRecovery(value.recovery) : undefined;
  // Text is passed on with "complete" alone. With another status it is left out, even if its form
  // is fine.
  return {
    id,
    status,
    stage: readText(value.stage, "reading", 80),
    message: readText(value.message, "Reading your photo…", 2000),
    ...(status === "complete" && isText(rawText) && { rawText }),
    elapsedMs: readNumber(value, "elapsedMs"),
    photosCompleted: readNumber(value, "photosCompleted"),
    totalPhotos: readNumber(value, "totalPhotos"),
    ...(code && { error: { code, message: describeDriveReadFailure(code, status) } }),
    ...(recovery && { recovery }),
  };
}

/**
 * Without a usable name there is no recovery, since the name is what the user has to look for and
 * confirm. A malformed document id is merely left out.
 */
function parseRecovery(value: unknown): DriveReaderRecovery | undefined {
  if (!isRecord(value)) return undefined;
  const { temporaryName, documentId } = value;
  if (!isText(temporaryName) || !temporaryName || temporaryName.length > LONGEST_TEMPORARY_NAME) return undefined;
  return {
    temporaryName,
    message: readText(value.message, "Check this exact temporary document in Google Drive.", 2000),
    ...(isText(documentId) && /^[\w-]{1,240}$/.test(documentId) && { documentId }),
  };
}

/**
 * An empty text gets the fallback too. With a limit of 2000, a message of 2500 characters loses
 * its last 500.
 */
function readText(value: unknown, fallback: string, longest: number): string {
  return ((isText(value) && value) || fallback).slice(0, longest);
}

function readNumber(record: PlainRecord, name: string): number {
  const value = record[name];
  return isFiniteNumber(value) ? value : 0;
}
