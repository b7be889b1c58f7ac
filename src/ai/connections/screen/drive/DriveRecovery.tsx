import { useState } from "react";
import { messageOf } from "../../../../base/errors";
import { openOutsidePage } from "../../../../shell/openOutsidePage";
import { PrimaryButton, SecondaryButton, TextField, TickField } from "../../../../shell/ui";
import { checkDriveReaderRecovery, resolveDriveReaderRecovery } from "../../../accounts/drive/driveConnection";
import type { DriveReaderRecovery } from "../../../accounts/drive/driveStatus";

const GOOGLE_DRIVE = "https://drive.google.com/drive/u/0/home";

type DriveRecoveryProps = {
  operationId: string;
  recovery: DriveReaderRecovery;
  isBusy: boolean;
  say: (message: string) => void;
  act: (work: () => Promise<void>, failure: (error: unknown) => string) => Promise<void>;
};

/** A temporary document that could not be removed from the user's Google Drive. */
export function DriveRecovery({ operationId, recovery, isBusy, say, act }: DriveRecoveryProps) {
  const { temporaryName, message, documentId } = recovery;
  const check = () =>
    act(
      async () => {
        await checkDriveReaderRecovery(operationId, say);
      },
      (error) => messageOf(error, "Google could not check removal."),
    );
  return (
    <section className="pv-part" aria-label="Remove this temporary Google document">
      <strong>Remove this temporary Google document</strong>
      <p>{message}</p>
      <p>
        Exact name: <strong>{temporaryName}</strong>
      </p>
      {documentId && <p className="pv-card-subtitle">Document reference: {documentId}</p>}
      <p className="pv-body-muted">
        Open Google Drive with the same Google account, find only this exact temporary document and permanently remove
        it. If it is already absent, check your Drive bin too. Keep your original photos and other documents.
      </p>
      <SecondaryButton onClick={() => openOutsidePage(GOOGLE_DRIVE)}>Open Google Drive</SecondaryButton>
      {documentId ? (
        <PrimaryButton loading={isBusy} loadingLabel="Checking removal with Google…" onClick={check}>
          Check removal with Google
        </PrimaryButton>
      ) : (
        <RemovalConfirmation operationId={operationId} temporaryName={temporaryName} isBusy={isBusy} act={act} />
      )}
    </section>
  );
}

type RemovalConfirmationProps = Pick<DriveRecoveryProps, "operationId" | "isBusy" | "act"> & { temporaryName: string };

/** Without the document's reference, only the user can say that it is gone. */
function RemovalConfirmation({ operationId, temporaryName, isBusy, act }: RemovalConfirmationProps) {
  const [typed, setTyped] = useState("");
  const [isGone, setGone] = useState(false);
  const confirm = () =>
    act(
      async () => {
        await resolveDriveReaderRecovery(operationId, typed);
        setTyped("");
        setGone(false);
      },
      (error) => messageOf(error, "Recovery confirmation could not be saved."),
    );
  return (
    <>
      <TextField
        label="Type the exact temporary document name"
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
        value={typed}
        onChange={setTyped}
      />
      <TickField
        label="I checked the same Google account and its bin; this exact temporary document is permanently removed or absent."
        checked={isGone}
        onChange={setGone}
      />
      <p className="pv-card-subtitle">
        This records your confirmation. Provendi cannot independently verify removal when the document reference was not
        returned. It will not read the photo again.
      </p>
      <PrimaryButton
        disabled={!isGone || typed !== temporaryName}
        loading={isBusy}
        loadingLabel="Saving your confirmation…"
        onClick={confirm}
      >
        Confirm temporary document removal
      </PrimaryButton>
    </>
  );
}
