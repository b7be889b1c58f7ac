/*
 * Lists the given photos in one open modal dialog, each as a figure with a viewer and a caption
 * that counts from one.
 */
import { ModalDialog } from "../../../../shell/ui";
import { OriginalImageViewer } from "../../../../storage/media/screen/ImageViewer";
import type { Picture } from "../../../../storage/media/vault/vaultObject";

type OriginalRecipeDialogProps = { photos: readonly Picture[]; onClose: () => void };

/** The photos of the page that the recipe was read from. */
export function OriginalRecipeDialog({ photos, onClose }: OriginalRecipeDialogProps) {
  // With three photos the first caption reads "Source image 1 of 3". An empty list still opens the
  // dialog, only without figures.
  return (
    <ModalDialog open title="Original Recipe" titleReturnsOnClick={false} onClose={onClose}>
      {photos.map((photo, index) => (
        <figure key={index}>
          <figcaption className="pv-body-muted">
            Source image {index + 1} of {photos.length}
          </figcaption>
          <OriginalImageViewer src={photo} alt={`Original scanned recipe source ${index + 1}`} />
        </figure>
      ))}
    </ModalDialog>
  );
}
