import { ArrowLeft } from "lucide-react";
import { useEffect, useState } from "react";
import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import {
  ConfirmationDialog,
  Notice,
  PrimaryButton,
  ScreenSection,
  SecondaryButton,
  SectionCard,
  useSaving,
} from "../../shell/ui";
import { deleteFrameworkImportDraft } from "../drafts/importRoute";
import { MOST_ACCOUNT_PAGES } from "../queue/accountReaders";
import { readChosenRecipeReader } from "../queue/captureReader";
import { enqueueAutomaticRecipeCapture } from "../queue/enqueueCapture";

type PhotosReadyViewProps = {
  recipe: SavedRecipe;
  photos: readonly string[];
  onBusyChange: (isBusy: boolean) => void;
  onLeave: () => void;
  /** The photos are in the hands of AI. */
  onReading: (captureId: string) => void;
};

/** Photos that wait: the free reader gets none before the user sends them. */
export function PhotosReadyView({ recipe, photos, onBusyChange, onLeave, onReading }: PhotosReadyViewProps) {
  const [error, setError] = useState("");
  const [isLeaving, setLeaving] = useState(false);
  const [isStarting, run] = useSaving();
  const isTooMany = photos.length > MOST_ACCOUNT_PAGES;
  useEffect(() => {
    onBusyChange(isStarting);
    return () => onBusyChange(false);
  }, [isStarting, onBusyChange]);

  const start = async () => {
    const readBy = readChosenRecipeReader();
    if (readBy?.reader !== "minimax") {
      throw new Error(
        "Choose MiniMax in Connect to AI, then return here and select Read recipe. Your photos are still here.",
      );
    }
    setError("");
    onReading((await enqueueAutomaticRecipeCapture({ images: photos, readBy, sourceDraft: recipe })).id);
  };
  const discard = async () => {
    const deletion = await deleteFrameworkImportDraft(recipe.id);
    if (!deletion.ok) {
      throw new Error(`Temporary draft cleanup failed: ${deletion.error} Select Back to recipes to retry.`);
    }
    onLeave();
  };
  const fail = (fallback: string) => (failure: unknown) => {
    setLeaving(false);
    setError(messageOf(failure, fallback));
  };

  return (
    <ScreenSection
      title="Read your recipe"
      question="Your photos are ready. Select Read recipe to continue."
      actions={
        <SecondaryButton className="pv-compact" disabled={isStarting} onClick={() => setLeaving(true)}>
          <ArrowLeft />
          Back to recipes
        </SecondaryButton>
      }
    >
      <SectionCard aria-label="Recipe photos ready">
        <p>
          MiniMax recipe reader · {countOf(photos.length, "photo")}. Read recipe sends these photos for reading. You can
          check and correct the recipe before saving.
        </p>
        <img className="pv-ready-photo" src={photos[0]} alt="Original recipe ready to read" />
        {isTooMany && (
          <Notice tone="danger">
            This reader accepts up to 8 photos. Go back and choose no more than 8 photos for this recipe.
          </Notice>
        )}
        {error && <Notice tone="danger">{error}</Notice>}
        <PrimaryButton
          fullWidth
          disabled={isTooMany}
          loading={isStarting}
          loadingLabel="Starting recipe reading…"
          onClick={() =>
            run(
              start,
              fail("Recipe reading could not start. Your photos are still here. Select Read recipe to try again."),
            )
          }
        >
          Read recipe
        </PrimaryButton>
      </SectionCard>
      <ConfirmationDialog
        open={isLeaving}
        title="Discard recipe scan?"
        message="Are you sure you want to discard this recipe scan?"
        confirmLabel="Yes"
        cancelLabel="Cancel"
        confirming={isStarting}
        confirmingLabel="Clearing recipe scan…"
        destructive
        onCancel={() => setLeaving(false)}
        onConfirm={() => run(discard, fail("The recipe scan could not be cleared. Try again."))}
      />
    </ScreenSection>
  );
}
