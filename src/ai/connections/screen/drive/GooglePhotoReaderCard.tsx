import { type Ref, useRef, useState } from "react";
import { messageOf } from "../../../../base/errors";
import {
  AvailabilityChip,
  ConfirmationDialog,
  PrimaryButton,
  SecondaryButton,
  SectionCard,
  SectionHeader,
  TickField,
} from "../../../../shell/ui";
import { withStoredData } from "../../../../storage/withStoredData";
import {
  cancelDriveReaderSignIn,
  connectDriveReader,
  disconnectDriveReader,
} from "../../../accounts/drive/driveConnection";
import { DriveReadFailure } from "../../../accounts/drive/driveReader";
import { readRecipeReaderChoice, saveRecipeReaderChoice } from "../../recipeReaderChoice";
import { ConnectionServiceIcon } from "../ConnectionServiceIcon";
import { DriveRecovery } from "./DriveRecovery";
import { useDriveReader } from "./useDriveReader";

const SELECTED = "Google is selected for new recipe and till-slip photos. Check the returned amounts before saving.";
const NOT_DISCONNECTED =
  "Google could not be disconnected safely. Check any temporary-file recovery notice, then try again.";

/** The reader that works through the user's own Google Drive: consent, sign-in, and what it left there. */
export function GooglePhotoReaderCard({ ref }: { ref: Ref<HTMLElement> }) {
  const reader = useDriveReader();
  const { snapshot, isChecking, hasFailed, isSelected, isReady, message, say, refresh } = reader;
  const [isBusy, setBusy] = useState(false);
  const [isSigningIn, setSigningIn] = useState(false);
  const [isAllowed, setAllowed] = useState(false);
  const [isLeaving, setLeaving] = useState(false);
  const [leavingError, setLeavingError] = useState("");
  /** Taken at once: two presses may come before the page is drawn again. */
  const isActing = useRef(false);
  const operation = snapshot?.operation;
  const isRecovering = operation?.status === "recovery-required";
  const state = snapshot?.connection.state;
  const isOffered = snapshot?.supported !== false;

  /** Runs one change at a time. The reader is checked again after it, unless it fails. */
  async function act(work: () => Promise<void>, failure: (error: unknown) => string): Promise<void> {
    if (isActing.current) return;
    isActing.current = true;
    setBusy(true);
    try {
      await work();
      refresh();
    } catch (error) {
      say(failure(error));
    }
    isActing.current = false;
    setBusy(false);
    setSigningIn(false);
  }

  const connect = () =>
    act(
      async () => {
        setSigningIn(!isReady);
        const { connection } = isReady && snapshot ? snapshot : await connectDriveReader(say);
        await withStoredData(() => saveRecipeReaderChoice("google-drive", true, connection.id));
        // Whoever stops using it is asked anew.
        setAllowed(false);
        say(SELECTED);
      },
      (error) => messageOf(error, "Google photo reading could not connect."),
    );
  const disconnect = () =>
    act(
      async () => {
        say("Disconnecting Google photo reading…");
        setLeavingError("");
        await disconnectDriveReader();
        await withStoredData(forgetChoice);
        setLeaving(false);
      },
      () => {
        setLeavingError(NOT_DISCONNECTED);
        return NOT_DISCONNECTED;
      },
    );
  const chooseOtherReader = () =>
    act(
      () => withStoredData(forgetChoice),
      (error) => messageOf(error, "Your choice could not be saved. Please try again."),
    );

  const isWaiting = isChecking || isBusy;
  const isIdle = !isReady && !isWaiting && !isRecovering;
  const needsSignIn = isSelected && !hasFailed && state === "sign-in-required";
  const isOnline = navigator.onLine;
  return (
    <SectionCard ref={ref} tabIndex={-1} aria-label="Google photo reader connection">
      <SectionHeader
        icon={<ConnectionServiceIcon service="google-drive" />}
        title="Google photo reader"
        subtitle="Recipe and till-slip text"
        action={<AvailabilityChip {...describeBadge({ isWaiting, isOffered, isSelected, isReady })} />}
      />
      {isOffered && (
        <div>
          <p className="pv-body-muted">
            Sign in to Google once. Provendi reads your photos through Google Drive and removes the temporary documents
            it creates. Your original photos stay with Provendi.
          </p>
          <p className="pv-card-subtitle">
            This uses Google Drive, separately from Gemini API allowances. Printed amounts can need small corrections.
          </p>
        </div>
      )}
      <p role="status" aria-busy={isWaiting}>
        {message}
      </p>
      {isRecovering && operation.recovery && (
        <DriveRecovery operationId={operation.id} recovery={operation.recovery} isBusy={isBusy} say={say} act={act} />
      )}
      {!isSelected && isOffered && (
        <>
          <TickField
            label="Use my Google account to read new recipe and till-slip photos, then delete their temporary Google documents."
            checked={isAllowed}
            disabled={isBusy}
            onChange={setAllowed}
          />
          <PrimaryButton
            fullWidth
            disabled={isWaiting || !isAllowed || isRecovering}
            loading={isBusy}
            loadingLabel="Connecting Google…"
            onClick={connect}
          >
            {isReady ? "Use Google for photo reading" : "Connect Google"}
          </PrimaryButton>
        </>
      )}
      {isSigningIn && (
        <SecondaryButton onClick={() => cancelDriveReaderSignIn().catch(() => undefined)}>
          Cancel sign-in
        </SecondaryButton>
      )}
      {isIdle &&
        (isSelected || hasFailed) &&
        (needsSignIn ? (
          <PrimaryButton disabled={!isOnline} onClick={connect}>
            Sign in to Google
          </PrimaryButton>
        ) : (
          <SecondaryButton disabled={!isOnline} onClick={refresh}>
            Check Google connection
          </SecondaryButton>
        ))}
      {(isSelected || isReady) && (
        <details className="pv-details">
          <summary>Manage Google reading</summary>
          <div className="pv-details-body">
            {operation?.error && <LastFailure failure={new DriveReadFailure(operation)} />}
            <p className="pv-card-subtitle">
              Disconnect removes this app’s saved connection. Google’s permission and managed cache may remain. Revoking
              Google access can affect other Provendi Google connections.
            </p>
            {isSelected && (
              <SecondaryButton disabled={isBusy} onClick={chooseOtherReader}>
                Use my existing AI reader
              </SecondaryButton>
            )}
            <SecondaryButton className="pv-danger" disabled={isBusy} onClick={() => setLeaving(true)}>
              Disconnect Google reader
            </SecondaryButton>
          </div>
        </details>
      )}
      <ConfirmationDialog
        open={isLeaving}
        title="Disconnect Google photo reading?"
        message="Your photos, recipes and pantry stay here. Any current reading must finish temporary-file cleanup before disconnection. Google permission may remain."
        errorMessage={leavingError}
        confirmLabel="Disconnect"
        destructive
        confirming={isBusy}
        confirmingLabel="Disconnecting…"
        onCancel={() => {
          setLeaving(false);
          setLeavingError("");
        }}
        onConfirm={disconnect}
      />
    </SectionCard>
  );
}

function forgetChoice(): void {
  if (readRecipeReaderChoice().reader === "google-drive") saveRecipeReaderChoice("current");
}

function LastFailure({ failure }: { failure: DriveReadFailure }) {
  return (
    <div>
      <strong>Last photo reading</strong>
      <p>{failure.message}</p>
      <p className="pv-card-subtitle">
        Diagnostic reference: {failure.code} · {failure.stage}
      </p>
    </div>
  );
}

type ReaderFacts = Record<"isWaiting" | "isOffered" | "isSelected" | "isReady", boolean>;

function describeBadge({ isWaiting, isOffered, isSelected, isReady }: ReaderFacts) {
  if (isWaiting) return { label: "Please wait" };
  if (!isOffered) return { label: "Not offered" };
  if (!isReady) return { label: "Needs connection" };
  return isSelected ? ({ label: "Selected", tone: "success" } as const) : { label: "Connected" };
}
