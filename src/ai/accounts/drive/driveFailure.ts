/*
 * Turns the reader's account of an unsuccessful reading into an error with a sentence for the
 * user. A code first passes normalizeDriveReaderCode, which lets through listed codes and Google's
 * HTTP statuses and drops the rest. describeDriveReadFailure then picks the sentence, looking at
 * the status before the code. DriveReadFailure joins both and keeps code, stage and status for
 * callers that must decide what to do next. The parser of the reader's status uses the same two
 * functions, so both give the same words for the same failure.
 */
import { isOneOf, isText } from "../../../base/guards";

/** What the reader says went wrong, besides the answers of Google itself. */
const DRIVE_READER_ERROR_CODES = [
  "TOKEN_FORMAT_REJECTED",
  "INPUT_CHANGED",
  "INPUT_REQUIRED",
  "OWNER_UNVERIFIED",
  "IMAGE_IMPORT_UNAVAILABLE",
  "JSON_CONTENT_TYPE_REQUIRED",
  "JSON_OBJECT_REQUIRED",
  "INVALID_METADATA_JSON",
  "RESPONSE_INVALID_OR_TOO_LARGE",
  "CREATED_ID_UNAVAILABLE",
  "TEMP_DOC_IDENTITY_MISMATCH",
  "TEMP_DOC_MARKER_MISMATCH",
  "TEMP_DOC_OWNER_MISMATCH",
  "EXPORT_INVALID",
  "EXPORT_INVALID_TEXT",
  "EXPORT_EMPTY_TEXT",
  "EXPORT_INVALID_CONTENT_TYPE",
  "EXPORT_INVALID_TEXT_ENCODING",
  "NETWORK_OUTCOME_UNCERTAIN",
  "LOCAL_PROTOCOL_FAILURE",
  "JOURNAL_UNAVAILABLE_BEFORE_UPLOAD",
  "KNOWN_DOC_ID_JOURNAL_FAILED",
  "PRIVATE_RECORD_UNAVAILABLE",
  "LOCAL_ATTEMPT_TIME_LIMIT",
  "CLEANUP_TIME_LIMIT",
  "DELETE_NOT_CONFIRMED",
  "DELETED_DOCUMENT_NONEXISTENCE_UNVERIFIED",
  "CANCELLED",
  "READING_STOPPED",
  "ATTEMPT_ALREADY_USED",
  "TEXT_TOO_LARGE",
  "MANUAL_RECOVERY_REQUIRED",
  "RECOVERY_CHECK_INTERRUPTED",
  "RECOVERY_CHECK_UNVERIFIED",
  "RECOVERY_DOCUMENT_STILL_PRESENT",
  "RECOVERY_ORIGINAL_ACCOUNT_REQUIRED",
  "RECOVERY_ABSENCE_API_CONFIRMED",
  "MANUAL_REMOVAL_HUMAN_CONFIRMED",
  "invalid_request",
  "publisher_setup_required",
  "publisher_setup_invalid",
  "installed_app_required",
  "private_store_unavailable",
  "sign_in_required",
  "sign_in_failed",
  "scope_not_accepted",
  "unavailable",
  "offline",
  "permission_rejected",
  "capability_missing",
  "reading_busy",
  "request_conflict",
  "cancelled",
  "reading_failed",
  "cleanup_required",
  "result_acknowledged",
  "recovery_account_mismatch",
  "recovery_document_present",
  "erasure_confirmation_required",
  "unverified_cleanup_confirmation_required",
  "history_full",
] as const;

/** How far a reading came. */
const DRIVE_READER_STAGES = [
  "READY",
  "QUEUED",
  "CHECKING_IMPORT_SUPPORT",
  "CREATE_STARTED_OUTCOME_MAY_BE_UNCERTAIN",
  "DOCUMENT_ID_RECEIVED",
  "CHECKING_CREATED_DOCUMENT",
  "READING_PHOTO_TEXT",
  "TEXT_READY_PENDING_CLEANUP",
  "CHECKING_TEMPORARY_DOCUMENT",
  "DELETING_TEMPORARY_DOCUMENT",
  "CONFIRMING_DOCUMENT_REMOVAL",
  "DELETED_AND_404_CONFIRMED",
  "MANUAL_RECOVERY_REQUIRED",
  "RECOVERY_REQUIRED",
  "RECOVERY_CHECKING",
  "RECOVERY_CHECK_INTERRUPTED",
  "RECOVERY_CHECK_UNVERIFIED",
  "RECOVERY_DOCUMENT_STILL_PRESENT",
  "RECOVERY_ORIGINAL_ACCOUNT_REQUIRED",
  "RECOVERY_ABSENCE_API_CONFIRMED",
  "MANUAL_REMOVAL_HUMAN_CONFIRMED",
  "STOPPED",
  "STOPPED_BEFORE_IMAGE",
  "STOPPED_REMOVAL_CONFIRMED",
  "CONSUMED",
  "COMPLETE",
  "COMPLETE_WITH_JOURNAL_WARNING",
  "REFUSED",
  "checking",
  "uploading",
  "reading",
  "removing",
  "complete",
  "stopped",
  "recovery",
  "cancelling",
  "checking-recovery",
  "unknown",
] as const;
/**
 * Derived from the list, so a stage added there is at once part of the type and accepted by
 * DriveReadFailure.
 */
export type DriveReaderStage = (typeof DRIVE_READER_STAGES)[number];

/**
 * The status parser checks against its own list of these five values, so a new one has to be added
 * in both places.
 */
export type DriveOperationStatus = "running" | "complete" | "failed" | "cancelled" | "recovery-required";

/** A reading that ended without its text. Whether it may be tried again hangs on code, stage and status. */
export class DriveReadFailure extends Error {
  override readonly name = "DriveReadFailure";
  readonly code: string;
  readonly stage: DriveReaderStage;
  readonly status: "failed" | "cancelled" | "recovery-required";

  /**
   * The stage comes in as free text, since the status parser only limits its length. It is
   * narrowed to a known stage here.
   */
  constructor(operation: {
    readonly status: DriveOperationStatus;
    readonly stage: string;
    readonly error?: { readonly code: string };
  }) {
    const { status, stage, error } = operation;
    // A missing or unlisted code becomes "reading_failed", so `code` holds nothing that the reader
    // made up.
    const code = normalizeDriveReaderCode(error?.code) ?? "reading_failed";
    // The sentence is made from the normalized code. "OTHER_HTTP_401" has become "reading_failed"
    // by now and gets the general sentence, although its ending would otherwise match an HTTP
    // status.
    super(describeDriveReadFailure(code, status));
    this.code = code;
    // An unlisted stage doesn't make the error itself fail; it is kept as "unknown".
    this.stage = isOneOf(stage, DRIVE_READER_STAGES) ? stage : "unknown";
    // Whatever is neither cancelled nor waiting for recovery counts as failed, which also covers
    // the two statuses that the field's type leaves out.
    this.status = isOneOf(status, ["cancelled", "recovery-required"]) ? status : "failed";
  }
}

/** The status that Google gave to one of the reader's requests, named by that request. */
const GOOGLE_STATUS = /^(?:ABOUT|CREATE|EXPORT|TEMP_DOC_METADATA)_HTTP_[1-5]\d\d$/;

/**
 * Returns the code unchanged or undefined. "EXPORT_HTTP_503" passes by its pattern, while
 * "EXPORT_HTTP_600" doesn't, as the first digit must be 1 to 5. Upper and lower case matter.
 */
export function normalizeDriveReaderCode(code: unknown): string | undefined {
  return isText(code) && (isOneOf(code, DRIVE_READER_ERROR_CODES) || GOOGLE_STATUS.test(code)) ? code : undefined;
}

/**
 * These sentences are shared by several codes, or by a code and a status, so a change of wording
 * here reaches all of them.
 */
const REFUSED = "Google did not accept this reading request. Your original photos are kept.";
const UNREADABLE = "Google did not return readable photo text. Your original photos are kept.";
const UNCERTAIN =
  "The connection stopped before the reading outcome could be confirmed. Your original photos are kept.";
const TOO_SLOW = "Photo reading did not finish within its time limit. Your original photos are kept.";
const UNSAVED = "Provendi could not safely save this reading's progress. Your original photos are kept.";
const NO_IMPORT =
  "This Google account cannot currently read this photo type through Drive. Your original photos are kept.";
const USED =
  "This saved reading was already used. It has not been sent to Google again. Your original photos are kept.";
const CANCELLED = "Photo reading was cancelled. Your original photos are kept.";

/**
 * Keys must match the code's exact spelling, which is why both forms of "cancelled" are listed.
 * Accepted codes without an entry, such as "OWNER_UNVERIFIED", get the general sentence at the end
 * of describeDriveReadFailure.
 */
const SENTENCES = new Map<string, string>([
  ["CANCELLED", CANCELLED],
  ["cancelled", CANCELLED],
  ["permission_rejected", REFUSED],
  ["scope_not_accepted", REFUSED],
  ["IMAGE_IMPORT_UNAVAILABLE", NO_IMPORT],
  ["capability_missing", NO_IMPORT],
  ["EXPORT_INVALID", UNREADABLE],
  ["EXPORT_INVALID_TEXT", UNREADABLE],
  ["EXPORT_EMPTY_TEXT", UNREADABLE],
  [
    "EXPORT_INVALID_CONTENT_TYPE",
    "Google returned the photo reading in an unexpected format. Your original photos are kept.",
  ],
  [
    "EXPORT_INVALID_TEXT_ENCODING",
    "Google returned photo text that Provendi could not safely read. Your original photos are kept.",
  ],
  ["NETWORK_OUTCOME_UNCERTAIN", UNCERTAIN],
  ["offline", UNCERTAIN],
  ["LOCAL_ATTEMPT_TIME_LIMIT", TOO_SLOW],
  ["CLEANUP_TIME_LIMIT", TOO_SLOW],
  ["PRIVATE_RECORD_UNAVAILABLE", UNSAVED],
  ["private_store_unavailable", UNSAVED],
  ["JOURNAL_UNAVAILABLE_BEFORE_UPLOAD", UNSAVED],
  ["KNOWN_DOC_ID_JOURNAL_FAILED", UNSAVED],
  ["TEXT_TOO_LARGE", "The returned photo text exceeded the safe reading size. Your original photos are kept."],
  ["ATTEMPT_ALREADY_USED", USED],
  ["result_acknowledged", USED],
]);

/** The sentence for the user. What has to be cleaned up comes before everything else. */
export function describeDriveReadFailure(code: string | undefined, status: DriveOperationStatus): string {
  // "EXPORT_EMPTY_TEXT" with this status speaks of the cleanup and not of the missing text,
  // because the user has something to do.
  if (status === "recovery-required") {
    return "Google temporary-document cleanup needs attention. Your photos are kept. Open the Google photo reader in Account & Connections.";
  }
  // A cancelled reading is told as cancelled even if a code such as "EXPORT_HTTP_503" came with
  // it.
  if (status === "cancelled") return CANCELLED;
  // Takes the three digits at the end: "EXPORT_HTTP_429" gives "429". A code without them, or no
  // code, gives undefined and goes on to the map.
  const answered = /_HTTP_(\d{3})$/.exec(code ?? "")?.[1];
  // Has to stand before the general refusal below, which would otherwise take 429 as well.
  if (answered === "429") return "Google limited this reading request. Your original photos are kept.";
  if (answered?.startsWith("5")) {
    return "Google could not finish this reading right now. Your original photos are kept.";
  }
  // Reached by any other HTTP status, such as the 401 in "ABOUT_HTTP_401".
  if (answered) return REFUSED;
  // An unknown or missing code still gets a sentence, so the user is not shown a bare code.
  return SENTENCES.get(code ?? "") ?? "Google could not finish this photo reading. Your original photos are kept.";
}
