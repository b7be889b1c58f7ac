import { Check, FileText, Upload } from "lucide-react";
import { useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import type { ScreenOutcome } from "../../shell/dataTools/dataTool";
import type { Page } from "../../shell/pagePart";
import { ConfirmationDialog, FileButton, Notice, PrimaryButton, SectionCard, SectionHeader } from "../../shell/ui";
import { inspectBackup, type VerifiedBackup } from "../inspectBackup";
import { restoreFullBackup } from "../restoreBackup";
import { formatBackupSummary } from "../summary";
import { type Result, ResultDialog } from "./ResultDialog";

type RestoreCardProps = {
  loadSubjects: Page["backups"];
  onOutcome: (outcome: ScreenOutcome | null) => void;
  onRestored: () => void;
};

/** The file that was chosen last, and what its check has found. */
type Choice = { readonly name: string; readonly verified?: VerifiedBackup; readonly refusal?: string };

export function RestoreCard({ loadSubjects, onOutcome, onRestored }: RestoreCardProps) {
  const [choice, setChoice] = useState<Choice | null>(null);
  const [isAsking, setAsking] = useState(false);
  const [isRestoring, setRestoring] = useState(false);
  const [result, setResult] = useState<Result | null>(null);
  const latest = useRef<File>(null);
  const verified = choice?.verified;

  const inspect = async (file: File) => {
    latest.current = file;
    onOutcome(null);
    setChoice({ name: file.name });
    let found: Partial<Choice>;
    try {
      const { default: subjects } = await loadSubjects();
      found = { verified: await inspectBackup(file, subjects) };
    } catch (error) {
      const isRead = error instanceof Error && !(error instanceof DOMException);
      found = {
        refusal: isRead ? error.message : "Provendi could not read this backup. Try selecting the file again.",
      };
    }
    // Another file may have been chosen meanwhile.
    if (latest.current === file) setChoice({ name: file.name, ...found });
  };

  const restore = async (backup: VerifiedBackup) => {
    setRestoring(true);
    try {
      const { default: subjects } = await loadSubjects();
      const summary = formatBackupSummary(await restoreFullBackup(backup, subjects));
      setChoice(null);
      onRestored();
      onOutcome({ tone: "success", text: `Backup was restored successfully. ${summary}` });
      setResult({
        title: "Backup Restored Successfully",
        message: `Your Provendi backup was restored successfully. ${summary}`,
      });
    } catch (error) {
      const message = messageOf(error, "The backup could not be restored.");
      onOutcome({ tone: "danger", text: message });
      setResult({ title: "Backup Restore Failed", message, isFailure: true });
    }
    setRestoring(false);
    setAsking(false);
  };

  return (
    <SectionCard>
      <SectionHeader
        icon={<Upload />}
        title="Restore Full Backup"
        subtitle="Restore all backed-up content from a Provendi full-backup file."
      />
      {choice ? (
        <p className="pv-wrap-anywhere">Selected: {choice.name}</p>
      ) : (
        <p>
          Choose a .pvbackup file or an older JSON backup. It is checked first, and nothing is replaced until you
          confirm.
        </p>
      )}
      {choice && <InspectionNotice {...choice} />}
      {verified && (
        <PrimaryButton fullWidth disabled={isRestoring} onClick={() => setAsking(true)}>
          Restore Verified Backup
        </PrimaryButton>
      )}
      <FileButton
        fullWidth
        aria-label="Backup file"
        accept=".pvbackup,.json,application/x-provendi-backup,application/json"
        disabled={isRestoring}
        onChoose={inspect}
      >
        <FileText />
        Choose backup file
      </FileButton>
      {!verified && (
        <PrimaryButton fullWidth disabled>
          Restore Verified Backup
        </PrimaryButton>
      )}
      <ConfirmationDialog
        open={isAsking && verified !== undefined}
        title="Restore This Full Backup?"
        message={`Selected backup: ${choice?.name}. This replaces pantry, recipe, recipe book, occasion, shopping, shop, and household settings on this device. This device's identity, appearance, voice, and role are preserved, but old household pairing and sync revisions are cleared.`}
        confirmLabel="Restore Backup"
        destructive
        confirming={isRestoring}
        confirmingLabel="Restoring backup"
        onCancel={() => setAsking(false)}
        onConfirm={() => verified && !isRestoring && restore(verified)}
      />
      <ResultDialog result={result} onClose={() => setResult(null)} />
    </SectionCard>
  );
}

function InspectionNotice({ verified, refusal }: Choice) {
  if (refusal) return <Notice tone="danger">{refusal}</Notice>;
  if (!verified) return <p role="status">Checking backup file…</p>;
  return (
    <Notice tone="success">
      <Check />
      <div>
        <strong>{verified.format === "streaming" ? "Streaming backup verified." : "Backup verified."}</strong>
        <p className="pv-card-subtitle">{formatBackupSummary(verified.backup.summary)}</p>
      </div>
    </Notice>
  );
}
