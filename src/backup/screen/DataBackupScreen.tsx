import { useState } from "react";
import type { DataTool, ScreenOutcome } from "../../shell/dataTools/dataTool";
import { ReturnScreenSection } from "../../shell/frame/ReturnScreenSection";
import type { Page } from "../../shell/pagePart";
import { Notice, SectionCard } from "../../shell/ui";
import { EraseSection } from "./EraseSection";
import { FullBackupCard } from "./FullBackupCard";
import { ImageStorageSection } from "./ImageStorageSection";
import { RecipesSection } from "./RecipesSection";
import { ReferenceFilesSection } from "./ReferenceFilesSection";
import { RestoreCard } from "./RestoreCard";
import { SubjectTools } from "./SubjectTools";

export type DataBackupScreenProps = {
  page: Page;
  /** What the screen was opened for. */
  openedTool: DataTool["id"] | null;
  loadSubjects: Page["backups"];
  loadErasures: Page["erasures"];
  /** Stored data was replaced. */
  onDataChanged: () => void;
  onClose: () => void;
};

export default function DataBackupScreen({
  page,
  openedTool,
  loadSubjects,
  loadErasures,
  onDataChanged,
  onClose,
}: DataBackupScreenProps) {
  const [outcome, setOutcome] = useState<ScreenOutcome | null>(null);
  return (
    <ReturnScreenSection title="Data & Backup" question="Protect and move your Provendi data" onTitleClick={onClose}>
      <div className="pv-columns">
        <FullBackupCard loadSubjects={loadSubjects} onOutcome={setOutcome} />
        <RestoreCard loadSubjects={loadSubjects} onOutcome={setOutcome} onRestored={onDataChanged} />
      </div>
      <SectionCard className="pv-list">
        <RecipesSection onOutcome={setOutcome} onImported={onDataChanged} />
        <ImageStorageSection onOutcome={setOutcome} />
        <SubjectTools page={page} openedTool={openedTool} onOutcome={setOutcome} />
        <ReferenceFilesSection onOutcome={setOutcome} />
      </SectionCard>
      <EraseSection loadErasures={loadErasures} onOutcome={setOutcome} />
      {outcome && (
        <Notice key={outcome.text} ref={showWhole} tone={outcome.tone}>
          <p>{outcome.text}</p>
        </Notice>
      )}
    </ReturnScreenSection>
  );
}

/** It stands below the sections, and on a phone out of sight. */
const showWhole = (notice: HTMLElement | null) => notice?.scrollIntoView({ block: "center" });
