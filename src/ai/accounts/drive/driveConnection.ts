/*
 * Sends the user's wishes about the photo reader's connection through sendDriveReaderRequest: sign
 * in, sign out, cancel, settle a leftover document, erase. Work that takes long is started by one
 * request and then followed by polling against a deadline, since a single request has a short time
 * limit. Nothing is remembered here between calls, so the reader's latest answer decides each
 * step. Once a change has gone through, announce() tells this window, and listeners can ask for
 * the status again. A request that fails throws before that event.
 */
import { wait } from "./driveReader";
import { sendDriveReaderRequest } from "./driveRequests";
import {
  canDriveConnectionRead,
  type DriveReaderStatus,
  isDriveRequestId,
  LONGEST_TEMPORARY_NAME,
} from "./driveStatus";

/** Fired in this window when the reader's connection or what it has to clean up may have changed. */
export const DRIVE_READER_CHANGE_EVENT = "provendi-drive-reader-changed";

/**
 * The pause begins after an answer has come, so the requests of one loop don't overlap.
 */
const POLL_MS = 700;
/**
 * Five minutes for the user to sign in, which is at most about 429 rounds of 700 ms.
 */
const LONGEST_SIGN_IN_MS = 300_000;
const LONGEST_CLEANUP_MS = 120_000;

type Report = (message: string) => void;

export function readDriveReaderStatus(signal?: AbortSignal): Promise<DriveReaderStatus> {
  return sendDriveReaderRequest({ signal });
}

/** Waits until the user has signed in on Google's own page. */
export async function connectDriveReader(report: Report = () => {}): Promise<DriveReaderStatus> {
  report("Opening Google sign-in…");
  const started = await sendDriveReaderRequest({ body: { action: "connect" } });
  // This also returns when the time is up and the sign-in still waits, so the connection is judged
  // afterwards and not the sign-in.
  const status = await awaitSignIn(started, report, "Finish signing in on Google’s screen…");
  // Comes before the check, so that listeners also hear of a sign-in that ended without a usable
  // connection.
  announce();
  if (canDriveConnectionRead(status.connection)) return status;
  throw new Error(status.connection.message || "Google sign-in did not finish. Your existing reader is unchanged.");
}

export function disconnectDriveReader(): Promise<DriveReaderStatus> {
  return change({ action: "disconnect" });
}

export function cancelDriveReaderSignIn(): Promise<DriveReaderStatus> {
  return change({ action: "cancel-authorization" });
}

/** Has Google look whether a temporary document is gone. */
export async function checkDriveReaderRecovery(
  requestId: string,
  report: Report = () => {},
): Promise<DriveReaderStatus> {
  // Refused before any request, so a malformed id can't start a sign-in.
  if (!isDriveRequestId(requestId)) throw new Error("This recovery could not be identified.");
  report("Connecting to Google to check only this temporary document…");
  const before = await readDriveReaderStatus();
  // Signs in again only if the reader can't look with what it has.
  if (!before.recoveryConnectionReady) {
    const started = await sendDriveReaderRequest({ body: { action: "connect", forRecovery: true } });
    const signedIn = await awaitSignIn(started, report, "Finish Google sign-in to check removal…");
    // A sign-in that ran out of time is still "waiting" and stops here too. An answer without an
    // authorization passes.
    if (signedIn.authorization && signedIn.authorization.status !== "complete") {
      throw new Error("Google sign-in did not finish. Recovery information is kept.");
    }
  }
  let status = await sendDriveReaderRequest({ body: { action: "check-recovery", requestId } });
  const deadline = Date.now() + LONGEST_CLEANUP_MS;
  // The reader may name this stage in either spelling. Any other stage, or no operation, ends the
  // loop, and the caller reads the outcome from the returned status.
  while (status.operation && ["RECOVERY_CHECKING", "checking-recovery"].includes(status.operation.stage)) {
    report(status.operation.message || "Checking removal of this exact temporary document…");
    if (Date.now() > deadline) {
      throw new Error("Google’s removal check is still finishing. Your recovery information is kept.");
    }
    await wait(POLL_MS);
    // Asks by id, because the plain status would give the latest reading, which may be another
    // one.
    status = await sendDriveReaderRequest({ operationId: requestId });
  }
  announce();
  return status;
}

/** Takes the user's word that a temporary document is gone. */
export async function resolveDriveReaderRecovery(requestId: string, temporaryName: string): Promise<DriveReaderStatus> {
  // A name of blanks alone is refused, but an accepted name is sent untrimmed, exactly as it was
  // given.
  if (!isDriveRequestId(requestId) || !temporaryName.trim() || temporaryName.length > LONGEST_TEMPORARY_NAME) {
    throw new Error("Confirm the exact temporary document name first.");
  }
  return change({ action: "resolve-recovery", requestId, temporaryName, confirmedRemoved: true });
}

/** For the erase of the device. Says whether there was a reader. */
export async function eraseDriveReaderLocal({ confirmUnverifiedRemoteCleanup = false } = {}): Promise<boolean> {
  const before = await readDriveReaderStatus();
  // Without a reader there is nothing to erase: no erase request is sent and no event fires.
  if (!before.supported) return false;
  if (before.requiresUnverifiedCleanupConfirmation && !confirmUnverifiedRemoteCleanup) {
    throw new Error(
      "Google’s recovery record cannot be read. Confirm the additional warning in Erase This Device before discarding it.",
    );
  }
  const body = {
    action: "erase-local",
    confirmedDeviceErasure: true,
    ...(confirmUnverifiedRemoteCleanup && { confirmUnverifiedRemoteCleanup }),
  };
  const deadline = Date.now() + LONGEST_CLEANUP_MS;
  // Each round sends the same erase request again, and its answer tells how far the reader has
  // come.
  for (;;) {
    const { connection, operation, erased } = await sendDriveReaderRequest({ body });
    // Waiting wouldn't help here, as the user has to act first. So this ends at once and not at
    // the deadline.
    if (connection.state === "recovery-required" || operation?.status === "recovery-required") {
      throw new Error(
        "Google temporary-file cleanup needs attention before this device can be erased. Your recovery details are kept.",
      );
    }
    // "ready" counts as busy: a connection that still works has not been taken down yet.
    const isBusy = ["ready", "checking", "connecting"].includes(connection.state) || operation?.status === "running";
    if (erased && !isBusy) {
      announce();
      return true;
    }
    if (Date.now() > deadline) {
      throw new Error(
        "Google cleanup is still finishing. Your local records and recovery details were kept. Return to erase this device after cleanup finishes.",
      );
    }
    await wait(POLL_MS);
  }
}

async function awaitSignIn(started: DriveReaderStatus, report: Report, fallback: string): Promise<DriveReaderStatus> {
  const deadline = Date.now() + LONGEST_SIGN_IN_MS;
  let status = started;
  // Running out of time doesn't throw. The last status is returned, and each caller decides what
  // an unfinished sign-in means.
  while (status.authorization?.status === "waiting" && Date.now() < deadline) {
    report(status.authorization.message || fallback);
    await wait(POLL_MS);
    status = await readDriveReaderStatus();
  }
  return status;
}

async function change(body: {
  readonly action: string;
  readonly [field: string]: unknown;
}): Promise<DriveReaderStatus> {
  // Announced only after the request succeeded, so a refused change causes no event.
  const status = await sendDriveReaderRequest({ body });
  announce();
  return status;
}

function announce(): void {
  window.dispatchEvent(new Event(DRIVE_READER_CHANGE_EVENT));
}
