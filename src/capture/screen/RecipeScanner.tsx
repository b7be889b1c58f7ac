import { Camera, History, Image, Settings, X } from "lucide-react";
import { useState } from "react";

import type { Page } from "../../shell/pagePart";
import {
  BrandMark,
  ConfirmationDialog,
  FileButton,
  IconButton,
  ModalDialog,
  Notice,
  PRODUCT_NAME,
  PrimaryButton,
  SecondaryButton,
} from "../../shell/ui";
import { USER_IMAGE_UPLOAD_ACCEPT } from "../../storage/media/imagePreparation";
import { StoredPicture } from "../../storage/media/screen/StoredPicture";
import type { CaptureView } from "../captureView";
import { CameraCaptureDialog } from "./CameraCaptureDialog";
import CameraSetupDialog from "./CameraSetupDialog";
import "./capture.css";
import { RecipeReaderLimit, RecipeReaderStatus } from "./RecipeReaderStatus";
import { SavedCaptures } from "./SavedCaptures";
import { useRecipeScan } from "./useRecipeScan";

type RecipeScannerProps = {
  page: Page;
  bookId?: string | undefined;
  onClose: () => void;
  onSaved: (recipeId: string) => void;
};

/** Photographs the pages of a recipe, one after the other, and has them read. */
export function RecipeScanner({ page, bookId, onClose, onSaved }: RecipeScannerProps) {
  const scan = useRecipeScan(bookId);
  const [open, setOpen] = useState<"camera" | "settings" | "photos" | "discard">();
  /** The history, or the capture that was just handed on. */
  const [saved, setSaved] = useState<CaptureView | null>(null);
  const { pages, isBusy, isSubmitted } = scan;
  const last = pages.at(-1);
  const count = pages.length;
  const close = () => setOpen(undefined);

  /** The way to the AI connection leads away from here. The pages wait for the next scan. */
  const leavingPage: Page = {
    ...page,
    navigateToScreen(...target) {
      onClose();
      page.navigateToScreen(...target);
    },
  };

  const requestClose = () => (count > 0 && !isSubmitted ? setOpen("discard") : onClose());
  const finish = async () => {
    const captureId = await scan.finish().catch(() => undefined);
    if (captureId) setSaved({ kind: "recipe", captureId, origin: "scan" });
  };
  const choose = (file: File, place?: number) => scan.addPhoto(file, "upload", place).catch(() => undefined);

  return (
    <>
      <ModalDialog
        open
        title="Scan"
        titleReturnsOnClick={false}
        closeDisabled={isBusy}
        onClose={requestClose}
        footer={
          <div className="pv-scan-controls">
            {isSubmitted ? (
              <>
                <SecondaryButton onClick={scan.startAnother}>Scan another recipe</SecondaryButton>
                <PrimaryButton onClick={() => setSaved({ kind: "recipe", captureId: scan.id, origin: "scan" })}>
                  Review recipe
                </PrimaryButton>
              </>
            ) : count === 0 ? (
              <PrimaryButton loading={isBusy} loadingLabel="Preparing photo…" onClick={() => setOpen("camera")}>
                <Camera />
                Capture recipe page
              </PrimaryButton>
            ) : (
              <>
                <SecondaryButton disabled={isBusy || scan.isFull} onClick={() => setOpen("camera")}>
                  <Camera />
                  Add another page
                </SecondaryButton>
                <PrimaryButton loading={isBusy} loadingLabel="Preparing photo…" onClick={finish}>
                  Finish recipe
                </PrimaryButton>
              </>
            )}
          </div>
        }
      >
        <div className="pv-scan-head">
          <IconButton
            aria-label="Scan history"
            title="Scan history"
            disabled={isBusy}
            onClick={() => setSaved({ kind: "history" })}
          >
            <History />
          </IconButton>
          {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form */}
          <div className="pv-brand-lockup" role="group" aria-label="Provendi Scan">
            <BrandMark />
            <span className="pv-brand-title">{PRODUCT_NAME} AI</span>
            <RecipeReaderStatus page={leavingPage} />
          </div>
          <IconButton
            aria-label="Camera settings"
            title="Camera settings"
            disabled={isBusy}
            onClick={() => setOpen("settings")}
          >
            <Settings />
          </IconButton>
        </div>
        <p className="pv-scan-next" role="status">
          {isSubmitted
            ? "Photos saved. Open Review recipe to view or edit your recipe."
            : count > 0
              ? `Page ${count} ready`
              : "Photograph the first recipe page"}
        </p>
        {scan.error && <Notice tone="danger">{scan.error}</Notice>}
        {!isSubmitted && <RecipeReaderLimit pages={scan.limit} />}
        <div className="pv-viewfinder">
          {last ? <StoredPicture picture={last.picture} alt={`Page ${count} of this scan`} /> : <Camera />}
          {last && (
            <SecondaryButton className="pv-compact" disabled={isBusy} onClick={() => setOpen("photos")}>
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
      </ModalDialog>
      {open === "camera" && (
        <CameraCaptureDialog
          title="Capture recipe page"
          onClose={close}
          onCapture={async (photo) => {
            await scan.addPhoto(photo, "camera");
            close();
          }}
        />
      )}
      {open === "settings" && <CameraSetupDialog title="Scan camera settings" onClose={close} />}
      <ModalDialog open={open === "photos"} title="Photos in this scan" onClose={close}>
        <div className="pv-card-grid pv-photos">
          {pages.map(({ picture, capturedAt }, at) => (
            <button
              key={capturedAt}
              type="button"
              className="pv-visual-card"
              aria-label={`Remove page ${at + 1}`}
              disabled={isBusy || isSubmitted}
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
      <ConfirmationDialog
        open={open === "discard"}
        title="Discard recipe scan?"
        message="Are you sure you want to discard this recipe scan?"
        confirmLabel="Yes"
        destructive
        onCancel={close}
        onConfirm={() => {
          scan.startAnother();
          onClose();
        }}
      />
      {saved && (
        <SavedCaptures
          view={saved}
          onChange={setSaved}
          onSaved={onSaved}
          onKeep={onClose}
          onDiscarded={(captureId) => {
            if (captureId === scan.id) scan.startAnother();
          }}
        />
      )}
    </>
  );
}
