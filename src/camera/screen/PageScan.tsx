import { Camera, Image, X } from "lucide-react";
import type { ComponentProps, ReactNode } from "react";
import { ConfirmationDialog, FileButton, ModalDialog, PrimaryButton, Refusal, SecondaryButton } from "../../shell/ui";
import { coverUnseen } from "../../shell/ui/coverUnseen";
import { USER_IMAGE_UPLOAD_ACCEPT } from "../../storage/media/imagePreparation";
import { StoredPicture } from "../../storage/media/screen/StoredPicture";
import type { PageScanWork } from "./usePageScan";

/** How the pages are called, and what takes them further. */
export interface PageWords {
  readonly first: string;
  readonly ready: string;
  readonly submitted: string;
  readonly capture: string;
  readonly add: string;
  readonly finish: string;
  readonly another: string;
  readonly review: string;
}

export const RECIPE_WORDS: PageWords = {
  first: "Photograph the first recipe page",
  ready: "Page",
  submitted: "Photos saved. Open Review recipe to view or edit your recipe.",
  capture: "Capture recipe page",
  add: "Add another page",
  finish: "Finish recipe",
  another: "Scan another recipe",
  review: "Review recipe",
};

export const SLIP_WORDS: PageWords = {
  first: "Photograph the first till-slip section",
  ready: "Section",
  submitted: "Till slip saved. Open it to go on, or scan another one.",
  capture: "Capture till-slip section",
  add: "Add another section",
  finish: "Finish till slip",
  another: "Scan another till slip",
  review: "Open till slip",
};

type PageScanProps = {
  scan: PageScanWork;
  words: PageWords;
  /** What is to be known before they are photographed. */
  hint?: ReactNode;
  onShowPhotos: () => void;
};

/** The pages of one thing, one after the other. */
export function PageScan({ scan, words, hint, onShowPhotos }: PageScanProps) {
  const { pages, isBusy, isSubmitted } = scan;
  const last = pages.at(-1);
  const count = pages.length;
  const choose = (file: File, place?: number) => scan.addPhoto(file, "upload", place).catch(() => undefined);
  return (
    <>
      <p className="pv-scan-next" role="status">
        {isSubmitted ? words.submitted : count > 0 ? `${words.ready} ${count} ready` : words.first}
      </p>
      <Refusal>{scan.error}</Refusal>
      {!isSubmitted && hint}
      <div className="pv-viewfinder pv-viewfinder-short">
        {last ? <StoredPicture picture={last.picture} alt={`Page ${count} of this scan`} /> : <Camera />}
        {last && (
          <SecondaryButton className="pv-compact" disabled={isBusy} onClick={onShowPhotos}>
            Photos in this scan ({count})
          </SecondaryButton>
        )}
      </div>
      {!isSubmitted && scan.isFull && (
        <p role="status">{count} photos are the most for one scan. Finish it, then begin another one.</p>
      )}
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
              {count > 1 ? `Replace ${words.ready.toLowerCase()} ${count} photo` : "Replace photo"}
            </FileButton>
          )}
        </div>
      )}
    </>
  );
}

type PageScanControlsProps = {
  scan: PageScanWork;
  words: PageWords;
  onPhotograph: () => void;
  /** Takes what the pages became. */
  onReview: (id: string) => void;
};

/** The next step, under the thumb. */
export function PageScanControls({ scan, words, onPhotograph, onReview }: PageScanControlsProps): ReactNode {
  const { isBusy } = scan;
  const finish = async () => {
    const captureId = await scan.finish().catch(() => undefined);
    if (captureId) onReview(captureId);
  };
  if (scan.isSubmitted) {
    return (
      <>
        <SecondaryButton onClick={scan.startAnother}>{words.another}</SecondaryButton>
        <PrimaryButton onClick={() => onReview(scan.submittedId)}>{words.review}</PrimaryButton>
      </>
    );
  }
  if (scan.pages.length === 0) {
    return (
      <PrimaryButton loading={isBusy} loadingLabel="Preparing photo…" onClick={onPhotograph}>
        <Camera />
        {words.capture}
      </PrimaryButton>
    );
  }
  return (
    <>
      <SecondaryButton disabled={isBusy || scan.isFull} onClick={onPhotograph}>
        <Camera />
        {words.add}
      </SecondaryButton>
      <PrimaryButton loading={isBusy} loadingLabel="Preparing photo…" onClick={finish}>
        {words.finish}
      </PrimaryButton>
    </>
  );
}

/** All pages so far. A press removes one. */
export function PagePhotos({ scan, onClose }: { scan: PageScanWork; onClose: () => void }) {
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
            onClick={() => {
              scan.removePage(at);
              coverUnseen();
            }}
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

/** Asked before photos of a till slip are lost. */
export function DiscardSlipPhotos(
  dialog: Pick<ComponentProps<typeof ConfirmationDialog>, "open" | "onCancel" | "onConfirm">,
) {
  return (
    <ConfirmationDialog
      {...dialog}
      title="Discard these scan photos?"
      message="These till-slip photos have not been sent for review. Keep scanning to finish the till slip, or discard its photos."
      confirmLabel="Discard photos"
      cancelLabel="Keep scanning"
      destructive
    />
  );
}
