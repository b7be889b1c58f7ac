import { useState } from "react";
import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import { savePhotoOnlyRecipeToVault } from "../../recipes/pictures/photoRecipe";
import { ModalDialog, PrimaryButton, SecondaryButton, TextField } from "../../shell/ui";
import { prepareStoredRecipeSourceImage, USER_IMAGE_UPLOAD_ACCEPT } from "../../storage/media/imagePreparation";
import { readAsDataUrl } from "../../storage/media/vault/vaultObject";
import { createPhotoOnlyRecipeDraft, duplicateRecipeMessage } from "../review/plainRecipes";
import { ImportStatus, type ImportWork } from "./ImportStatus";

const MOST_PAGES = 12;
const FAILED = "The photo-only recipe could not be saved.";

type PlainRecipeDialogProps = { onClose: () => void; onSaved: (recipeId: string) => void };

/** Keeps the photos of a recipe under a name, without reading them. */
export function PhotoOnlyRecipeDialog({ onClose, onSaved }: PlainRecipeDialogProps) {
  const [typed, setTyped] = useState("");
  const [files, setFiles] = useState<readonly File[]>([]);
  const [work, setWork] = useState<ImportWork>();
  const name = typed.trim();

  const save = async () => {
    const say = (message: string) => setWork({ isBusy: true, message });
    try {
      const photos: string[] = [];
      for (const [at, file] of files.entries()) {
        say(`Preparing photo ${at + 1} of ${files.length}...`);
        photos.push(await readAsDataUrl(await prepareStoredRecipeSourceImage(file)));
      }
      say("Saving the named recipe and original photos...");
      const result = await savePhotoOnlyRecipeToVault(createPhotoOnlyRecipeDraft(name), photos);
      if (result.status === "duplicate") return setWork({ message: duplicateRecipeMessage(result) });
      onSaved(result.recipe.id);
    } catch (error) {
      setWork({ message: messageOf(error, FAILED) });
    }
  };

  return (
    <ModalDialog
      open
      title="Add Photo Only Recipe"
      closeDisabled={work?.isBusy}
      unsavedChanges={{
        active: !work?.isBusy && (name !== "" || files.length > 0),
        title: "Discard this photo-only recipe?",
        message: "The name and selected photos have not been saved.",
      }}
      onClose={onClose}
      footer={({ requestClose }) => (
        <>
          <SecondaryButton disabled={work?.isBusy} onClick={requestClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton
            disabled={name === "" || files.length === 0}
            loading={work?.isBusy}
            loadingLabel="Saving photos"
            onClick={save}
          >
            Save Photo Only Recipe
          </PrimaryButton>
        </>
      )}
    >
      <p className="pv-body-muted">
        Use this for a handwritten, translated, or difficult-to-read recipe. Provendi stores the original photos exactly
        as a named recipe and does not run OCR or recipe analysis.
      </p>
      <TextField
        label="Recipe name (required)"
        data-dialog-initial-focus=""
        autoComplete="off"
        placeholder="Grandmother's handwritten rusks"
        disabled={work?.isBusy}
        value={typed}
        onChange={(text) => {
          setTyped(text);
          setWork(undefined);
        }}
      />
      <label className="pv-field">
        <span>Recipe {files.length > 1 ? "photos" : "photo"} (required)</span>
        <input
          className="pv-input"
          type="file"
          multiple
          accept={USER_IMAGE_UPLOAD_ACCEPT}
          disabled={work?.isBusy}
          onChange={({ target }) => {
            const chosen = [...(target.files ?? [])];
            setFiles(chosen.slice(0, MOST_PAGES));
            setWork(chosen.length > MOST_PAGES ? { message: TOO_MANY } : undefined);
          }}
        />
        <small className="pv-body-muted">
          Choose from this device. On Android, the chooser also offers the camera when supported. Up to 12 pages can be
          kept together.
        </small>
      </label>
      {files.length > 0 && (
        <p className="pv-body-muted">
          {countOf(files.length, "photo")} selected: {files.map((file) => file.name).join(", ")}
        </p>
      )}
      <ImportStatus work={work} />
    </ModalDialog>
  );
}

const TOO_MANY = "Provendi kept the first 12 photos. Add at most 12 pages to one photo-only recipe.";
