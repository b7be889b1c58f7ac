import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { FileButton, FormSection, SecondaryButton, TextField } from "../../../shell/ui";
import { prepareStoredUserImage, USER_IMAGE_UPLOAD_ACCEPT } from "../../../storage/media/imagePreparation";
import { clearRecipeDisplayImage, isEmbeddedImageUrl } from "../../pictures/displayImage";
import { useRecipePicture } from "../useRecipePicture";
import type { Removal } from "./editorProps";
import type { RecipeEditor } from "./useRecipeEditor";

type PictureFieldProps = { editor: RecipeEditor; onRemove: (removal: Removal) => void };

/** The recipe's picture: a file of the user's, or a link. */
export function PictureField({ editor, onRemove }: PictureFieldProps) {
  const { recipe, edit, status, setStatus, setMessage } = editor;
  const picture = useRecipePicture(recipe);
  // A half typed link would be asked for at every key.
  const [isTyping, setTyping] = useState(false);

  const prepare = async (file: File) => {
    setStatus("preparing");
    setMessage("Preparing recipe image...");
    try {
      const thumbnailUrl = await prepareStoredUserImage(file, { maxDimension: 1000, quality: 0.84 });
      edit({ ...recipe, thumbnailUrl }, "Recipe image ready.");
    } catch (error) {
      setMessage(messageOf(error, "Image could not be added."));
    }
    setStatus("idle");
  };

  return (
    <FormSection
      className="pv-editor-picture"
      title="Recipe image"
      action={
        <div className="pv-section-action">
          <FileButton className="pv-compact" accept={USER_IMAGE_UPLOAD_ACCEPT} onChoose={prepare}>
            {picture ? "Change image" : "Add image"}
          </FileButton>
          {picture && (
            <SecondaryButton
              className="pv-compact pv-danger"
              aria-label="Remove image"
              onClick={() =>
                onRemove({
                  title: "Remove recipe image?",
                  message: "Remove the current image from this recipe draft?",
                  remove: () => edit(clearRecipeDisplayImage(recipe)),
                })
              }
            >
              Remove
            </SecondaryButton>
          )}
        </div>
      }
    >
      {picture && !isTyping ? (
        // biome-ignore lint/a11y/noRedundantAlt: what matters here is that there is one
        <img src={picture} alt="Recipe image preview" />
      ) : (
        <p className="pv-body-muted">{status === "preparing" ? "Preparing recipe image..." : "No image selected."}</p>
      )}
      <TextField
        label="Or use an image URL"
        type="url"
        value={isEmbeddedImageUrl(recipe.thumbnailUrl) ? "" : recipe.thumbnailUrl}
        onFocus={() => setTyping(true)}
        onBlur={() => setTyping(false)}
        onChange={(thumbnailUrl) => edit({ ...recipe, thumbnailUrl, displayImageMediaId: undefined })}
      />
    </FormSection>
  );
}
