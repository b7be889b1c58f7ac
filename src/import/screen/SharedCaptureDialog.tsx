import { useState } from "react";
import { messageOf } from "../../base/errors";
import { ModalDialog, PrimaryButton, SecondaryButton } from "../../shell/ui";
import { requestRecipeImport } from "../drafts/importRoute";
import { buildSharedRecipeImportRequest, findSharedWebLink, type SharedPage } from "../sharedPage";
import { ImportStatus, type ImportWork } from "./ImportStatus";

const FAILED = "The shared recipe could not be imported.";

export interface SharedCaptureDialogProps {
  readonly page: SharedPage;
  readonly onClose: () => void;
  readonly onImported: (draftId: string) => void;
  /** Links the page to an ingredient, as a product to buy. */
  readonly onSaveProduct: (() => void) | undefined;
}

/** Asks what to do with a page that another application shared. */
export default function SharedCaptureDialog({ page, onClose, onImported, onSaveProduct }: SharedCaptureDialogProps) {
  const [work, setWork] = useState<ImportWork>();
  const link = findSharedWebLink(page);

  const importRecipe = async () => {
    const request = buildSharedRecipeImportRequest(page);
    if (!request) {
      return setWork({
        message: "Provendi could not find a web link in this share. Return to the page and share it again.",
      });
    }
    const isVideo = request.sourceType === "youtube";
    const message = isVideo ? "Checking the video, description, and linked recipe..." : "Reading the recipe page...";
    setWork({ isBusy: true, message });
    try {
      onImported(await requestRecipeImport(request, FAILED));
    } catch (error) {
      setWork({ message: messageOf(error, FAILED) });
    }
  };

  return (
    <ModalDialog
      open
      title="Save to Provendi"
      titleReturnsOnClick={false}
      closeDisabled={work?.isBusy}
      onClose={onClose}
      footer={
        <>
          {onSaveProduct && (
            <SecondaryButton disabled={work?.isBusy} onClick={onSaveProduct}>
              Save grocery product
            </SecondaryButton>
          )}
          <PrimaryButton loading={work?.isBusy} loadingLabel="Importing recipe" onClick={importRecipe}>
            Import recipe
          </PrimaryButton>
        </>
      }
    >
      <div>
        <h3>What are you saving?</h3>
        <p className="pv-body-muted">
          Choose where this shared page belongs. Recipes always open in Import Review before they are saved.
        </p>
      </div>
      {(page.title || link) && (
        <div className="pv-row">
          <span className="pv-row-text">
            <strong>{page.title || "Shared page"}</strong>
            <small>{link}</small>
          </span>
        </div>
      )}
      <ImportStatus work={work} />
    </ModalDialog>
  );
}
