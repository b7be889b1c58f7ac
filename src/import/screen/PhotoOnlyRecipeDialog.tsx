import { useState } from "react";
import { savePhotoOnlyRecipeToVault } from "../../recipes/pictures/photoRecipe";
import { prepareStoredRecipeSourceImage, USER_IMAGE_UPLOAD_ACCEPT } from "../../storage/media/imagePreparation";
import { createPhotoOnlyRecipeDraft, MOST_PHOTOS } from "../review/plainRecipes";
import { PlainRecipeDialog, type PlainRecipeProps } from "./PlainRecipeDialog";

const TOO_MANY = `Provendi kept the first ${MOST_PHOTOS} photos. Add at most ${MOST_PHOTOS} pages to one photo-only recipe.`;

/** Keeps the photos of a recipe under a name, without reading them. */
export function PhotoOnlyRecipeDialog(props: PlainRecipeProps) {
  const [files, setFiles] = useState<readonly File[]>([]);

  const save = async (name: string, say: (message: string) => void) => {
    const photos: string[] = [];
    for (const [at, file] of files.entries()) {
      say(`Preparing photo ${at + 1} of ${files.length}...`);
      photos.push(await prepareStoredRecipeSourceImage(file));
    }
    say("Saving the named recipe and original photos...");
    return savePhotoOnlyRecipeToVault(createPhotoOnlyRecipeDraft(name), photos);
  };

  return (
    <PlainRecipeDialog
      {...props}
      kind="Photo"
      about="Use this for a handwritten, translated, or difficult-to-read recipe. Provendi stores the original photos exactly as a named recipe and does not run OCR or recipe analysis."
      placeholder="Grandmother's handwritten rusks"
      unsaved="The name and selected photos have not been saved."
      savingLabel="Saving photos"
      isFilled={files.length > 0}
      save={save}
    >
      {({ isBusy, onEdited }) => (
        <>
          <label className="pv-field">
            <span>Recipe {files.length > 1 ? "photos" : "photo"} (required)</span>
            <input
              className="pv-input"
              type="file"
              multiple
              accept={USER_IMAGE_UPLOAD_ACCEPT}
              disabled={isBusy}
              onChange={({ target }) => {
                const chosen = [...(target.files ?? [])];
                setFiles(chosen.slice(0, MOST_PHOTOS));
                onEdited(chosen.length > MOST_PHOTOS ? TOO_MANY : undefined);
              }}
            />
            <small className="pv-body-muted">
              Choose from this device. On Android, the chooser also offers the camera when supported. Up to{" "}
              {MOST_PHOTOS} pages can be kept together.
            </small>
          </label>
          {files.length > 0 && <p className="pv-body-muted">Selected: {files.map((file) => file.name).join(", ")}</p>}
        </>
      )}
    </PlainRecipeDialog>
  );
}
