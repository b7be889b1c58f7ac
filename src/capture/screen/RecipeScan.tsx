import { Camera, Image, X } from "lucide-react";
import type { ReactNode } from "react";
import { FileButton, ModalDialog, PrimaryButton, Refusal, SecondaryButton } from "../../shell/ui";
import { USER_IMAGE_UPLOAD_ACCEPT } from "../../storage/media/imagePreparation";
import { StoredPicture } from "../../storage/media/screen/StoredPicture";
import { AccountHint, RecipeReaderLimit } from "./RecipeReaderStatus";
import type { RecipeScanWork } from "./useRecipeScan";

type RecipeScanProps = { scan: RecipeScanWork; onShowPhotos: () => void };

/** The pages of a recipe, one after the other. */
export function RecipeScan({ scan, onShowPhotos }: RecipeScanProps) {
  const { pages, isBusy, isSubmitted } = scan;
  const last = pages.at(-1);
  const count = pages.length;
  const choose = (file: File, place?: number) => scan.addPhoto(file, "upload", place).catch(() => undefined);
  return (
    <>
      <p className="pv-scan-next" role="status">
        {isSubmitted
          ? "Photos saved. Open Review recipe to view or edit your recipe."
          : count > 0
            ? `Page ${count} ready`
            : "Photograph the first recipe page"}
      </p>
      {count === 0 && <AccountHint />}
      <Refusal>{scan.error}</Refusal>
      {!isSubmitted && <RecipeReaderLimit pages={scan.limit} />}
      <div className="pv-viewfinder pv-viewfinder-short">
        {last ? <StoredPicture picture={last.picture} alt={`Page ${count} of this scan`} /> : <Camera />}
        {last && (
          <SecondaryButton className="pv-compact" disabled={isBusy} onClick={onShowPhotos}>
            Photos in this scan ({count})
          </SecondaryButton>
        )}
      </div>
      {!isSubmitted && (
        <div className="pv-cluster">
          <FileButton
            className="pv-compact"
            accept={USER_IMAGE_UPLOAD_ACCEPT}
            disabled={isBusy || scan.isFull}
            onChoose={(file) => choose(file)}
          >
            <Image />
            From photo
          </FileButton>
          {count > 0 && (
            <FileButton
              className="pv-compact"
              accept={USER_IMAGE_UPLOAD_ACCEPT}
              disabled={isBusy}
              onChoose={(file) => choose(file, count - 1)}
            >
              {count > 1 ? `Replace page ${count} photo` : "Replace photo"}
            </FileButton>
          )}
        </div>
      )}
    </>
  );
}

type RecipeScanControlsProps = {
  scan: RecipeScanWork;
  onPhotograph: () => void;
  onReview: (captureId: string) => void;
};

/** The next step, under the thumb. */
export function RecipeScanControls({ scan, onPhotograph, onReview }: RecipeScanControlsProps): ReactNode {
  const { isBusy } = scan;
  const finish = async () => {
    const captureId = await scan.finish().catch(() => undefined);
    if (captureId) onReview(captureId);
  };
  if (scan.isSubmitted) {
    return (
      <>
        <SecondaryButton onClick={scan.startAnother}>Scan another recipe</SecondaryButton>
        <PrimaryButton onClick={() => onReview(scan.id)}>Review recipe</PrimaryButton>
      </>
    );
  }
  if (scan.pages.length === 0) {
    return (
      <PrimaryButton loading={isBusy} loadingLabel="Preparing photo…" onClick={onPhotograph}>
        <Camera />
        Capture recipe page
      </PrimaryButton>
    );
  }
  return (
    <>
      <SecondaryButton disabled={isBusy || scan.isFull} onClick={onPhotograph}>
        <Camera />
        Add another page
      </SecondaryButton>
      <PrimaryButton loading={isBusy} loadingLabel="Preparing photo…" onClick={finish}>
        Finish recipe
      </PrimaryButton>
    </>
  );
}

/** All pages so far. A press removes one. */
export function RecipePhotos({ scan, onClose }: { scan: RecipeScanWork; onClose: () => void }) {
  const { isSubmitted } = scan;
  return (
    <ModalDialog open title="Photos in this scan" onClose={onClose}>
      <div className="pv-card-grid pv-photos">
        {scan.pages.map(({ picture, capturedAt }, at) => (
          <button
            key={capturedAt}
            type="button"
            className="pv-visual-card"
            aria-label={`Remove page ${at + 1}`}
            disabled={scan.isBusy || isSubmitted}
            onClick={() => scan.removePage(at)}
          >
            <span className="pv-visual-card-image">
              <StoredPicture picture={picture} alt="" />
              {!isSubmitted && (
                <span className="pv-favourite-marker" aria-hidden="true">
                  <X />
                </span>
              )}
            </span>
            <span className="pv-visual-card-body">
              <span className="pv-visual-card-title">Page {at + 1}</span>
            </span>
          </button>
        ))}
      </div>
    </ModalDialog>
  );
}
