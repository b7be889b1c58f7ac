import { ArrowLeft } from "lucide-react";
import { useState } from "react";
import { ScreenSection, SecondaryButton } from "../../shell/ui";
import { AutomaticRecipeQueuePanel } from "../queue/screen/AutomaticRecipeQueuePanel";
import { LeaveCaptureDialog } from "../queue/screen/LeaveCaptureDialog";

type ReadingViewProps = {
  captureId: string;
  onLeave: () => void;
  onSaved: (recipeId: string) => void;
  onReviewWithoutAi: () => void;
};

/** An import that AI reads. It goes on wherever the user goes. */
export function ReadingView({ captureId, onLeave, ...outcomes }: ReadingViewProps) {
  const [isLeaving, setLeaving] = useState(false);
  return (
    <ScreenSection
      title="Adding recipe with AI"
      question="AI reads your recipe. Check any unclear details, choose a recipe book, then select Save."
      actions={
        <SecondaryButton className="pv-compact" onClick={() => setLeaving(true)}>
          <ArrowLeft />
          Back to recipes
        </SecondaryButton>
      }
    >
      <div data-provendi-recipe-review-id={captureId}>
        <AutomaticRecipeQueuePanel isCard jobId={captureId} {...outcomes} />
      </div>
      {isLeaving && (
        <LeaveCaptureDialog
          captureId={captureId}
          onStay={() => setLeaving(false)}
          onKeep={onLeave}
          onDiscarded={onLeave}
        />
      )}
    </ScreenSection>
  );
}
