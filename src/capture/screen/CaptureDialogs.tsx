import { useState } from "react";
import { AutomaticRecipeQueuePanel } from "../../import/queue/screen/AutomaticRecipeQueuePanel";
import { LeaveCaptureDialog } from "../../import/queue/screen/LeaveCaptureDialog";
import { ModalDialog, SecondaryButton } from "../../shell/ui";
import type { CaptureView } from "../captureView";
import { ScanHistoryManager } from "./ScanHistoryManager";

export interface CaptureDialogsProps {
  readonly view: CaptureView;
  readonly onChange: (view: CaptureView | null) => void;
  readonly onSaved: (recipeId: string) => void;
}

/** The scan history, and the capture that was opened from it or came back to. */
export default function CaptureDialogs({ view, onChange, onSaved }: CaptureDialogsProps) {
  const close = () => onChange(null);
  if (view.kind === "notice") {
    return (
      <ModalDialog
        open
        title="Saved capture review"
        onClose={close}
        footer={<SecondaryButton onClick={close}>Close</SecondaryButton>}
      >
        <p role="alert">{view.message}</p>
      </ModalDialog>
    );
  }
  const isRecipe = view.kind === "recipe";
  return (
    <>
      <ModalDialog open={!isRecipe || view.isFromHistory} title="Scan history" onClose={close}>
        <ScanHistoryManager onOpen={(captureId) => onChange({ kind: "recipe", captureId, isFromHistory: true })} />
      </ModalDialog>
      {isRecipe && (
        <RecipeScanDialog
          key={view.captureId}
          captureId={view.captureId}
          returnLabel={view.isFromHistory ? "Return to history" : undefined}
          onClose={() => onChange(view.isFromHistory ? { kind: "history" } : null)}
          onSaved={onSaved}
        />
      )}
    </>
  );
}

type RecipeScanDialogProps = {
  captureId: string;
  /** Names the way back that leaves the capture as it is. */
  returnLabel?: string | undefined;
  onClose: () => void;
  onSaved: (recipeId: string) => void;
};

/** One capture on its way to a recipe. Closing asks what becomes of it. */
export function RecipeScanDialog({
  captureId,
  returnLabel = "Keep for later",
  onClose,
  onSaved,
}: RecipeScanDialogProps) {
  const [isLeaving, setLeaving] = useState(false);
  return (
    <>
      <ModalDialog
        open
        title="Recipe scan"
        titleReturnsOnClick={false}
        onClose={() => setLeaving(true)}
        footer={<SecondaryButton onClick={onClose}>{returnLabel}</SecondaryButton>}
      >
        <AutomaticRecipeQueuePanel jobId={captureId} onSaved={onSaved} />
      </ModalDialog>
      {isLeaving && <LeaveCaptureDialog captureId={captureId} onStay={() => setLeaving(false)} onLeave={onClose} />}
    </>
  );
}
