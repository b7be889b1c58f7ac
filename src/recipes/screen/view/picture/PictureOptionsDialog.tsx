/*
 * Gathers the changes that can be made to a recipe's picture and the ways to its source in one
 * dialog. A press hands the work to the picture tools, and their status comes back through the
 * props to show progress or failure here. While a change runs, the dialog can't be closed and its
 * picture buttons are held. Without tools just the source and photo actions remain. Removing takes
 * a second step, a confirmation that is drawn inside this dialog.
 */
import { ImageUp, Trash2 } from "lucide-react";
import { useState } from "react";
import { ConfirmationDialog, FileButton, ModalDialog, SecondaryButton } from "../../../../shell/ui";
import { USER_IMAGE_UPLOAD_ACCEPT } from "../../../../storage/media/imagePreparation";
import { isEmbeddedImageUrl } from "../../../pictures/displayImage";
import type { SavedRecipe } from "../../../recipeRecords";
import { PictureStatus } from "./PictureStatus";
import { PhotosAction, SourceAction } from "./SourceAction";
import type { PictureTools } from "./usePictureTools";
import type { RecipeOrigin } from "./useRecipeOrigin";

type PictureOptionsDialogProps = {
  recipe: SavedRecipe;
  /**
   * Empty when the recipe has no picture; the remove button is then left out.
   */
  picture: string;
  origin: RecipeOrigin;
  tools: PictureTools;
  onPlay: () => void;
  onOpenPhotos: () => void;
  onClose: () => void;
};

/** What can be done with a recipe's picture, and the ways to where the recipe came from. It is mounted while it is open. */
export function PictureOptionsDialog({ recipe, picture, origin, tools, ...props }: PictureOptionsDialogProps) {
  const [isRemoving, setRemoving] = useState(false);
  const { onClose } = props;
  // Both steps may be missing: the tools when the recipe can't be saved, the status when no change
  // runs or has failed.
  const isBusy = tools?.status?.isBusy ?? false;
  // Only the first photo can become the picture, and a photo given as a string must also be an
  // embedded image. It is undefined for an empty list, which hides both photo buttons.
  const [photo] = origin.photos;
  return (
    <ModalDialog open title="Recipe image" titleReturnsOnClick={false} closeDisabled={isBusy} onClose={onClose}>
      <PictureStatus tools={tools} />
      {tools && (
        <>
          <FileButton
            accept={USER_IMAGE_UPLOAD_ACCEPT}
            aria-label={`Change image for ${recipe.title}`}
            loading={isBusy}
            loadingLabel="Saving image..."
            onChoose={tools.change}
          >
            <ImageUp />
            Change image
          </FileButton>
          {photo && (typeof photo !== "string" || isEmbeddedImageUrl(photo)) && (
            <SecondaryButton disabled={isBusy} onClick={() => tools.takeOriginal(photo)}>
              Use original photo as recipe picture
            </SecondaryButton>
          )}
          {picture && (
            <SecondaryButton className="pv-danger" disabled={isBusy} onClick={() => setRemoving(true)}>
              <Trash2 />
              Remove image
            </SecondaryButton>
          )}
        </>
      )}
      <SourceAction origin={origin} onPlay={props.onPlay} onLeave={onClose} />
      {photo && <PhotosAction title={recipe.title} onOpen={props.onOpenPhotos} />}
      {tools && (
        <ConfirmationDialog
          open={isRemoving}
          title="Remove recipe image?"
          message={`Remove the current image from "${recipe.title}"? The recipe itself will remain saved.`}
          confirmLabel="Remove image"
          destructive
          onCancel={() => setRemoving(false)}
          onConfirm={() => {
            // The confirmation closes before the removal starts, so that the progress shows in the
            // dialog beneath it.
            setRemoving(false);
            tools.remove();
          }}
        />
      )}
    </ModalDialog>
  );
}
