import { ImagePlus, Trash2 } from "lucide-react";
import { useRef } from "react";
import { messageOf } from "../../base/errors";
import { FileButton, IconButton } from "../../shell/ui";
import { prepareIngredientPhoto, USER_IMAGE_UPLOAD_ACCEPT } from "../../storage/media/imagePreparation";

type PictureFieldProps = {
  imageUrl: string;
  preparing: boolean;
  onPreparing: (preparing: boolean) => void;
  onChange: (imageUrl: string) => void;
  onRemove: () => void;
  onError: (message: string) => void;
};

/** The picture that a household gives an ingredient of its own. */
export function PictureField({ imageUrl, preparing, onPreparing, onChange, onRemove, onError }: PictureFieldProps) {
  const latest = useRef<File>(undefined);
  const prepare = async (file: File) => {
    latest.current = file;
    onError("");
    onPreparing(true);
    try {
      const prepared = await prepareIngredientPhoto(file);
      if (latest.current === file) onChange(prepared);
    } catch (error) {
      if (latest.current === file) onError(messageOf(error, "Image could not be added."));
    }
    if (latest.current === file) onPreparing(false);
  };
  return (
    <div className="pv-own-picture">
      <FileButton
        accept={USER_IMAGE_UPLOAD_ACCEPT}
        aria-label={imageUrl ? "Change ingredient image" : "Add ingredient image"}
        onChoose={prepare}
      >
        {imageUrl ? <img src={imageUrl} alt="" /> : <ImagePlus />}
      </FileButton>
      <FileButton
        className="pv-compact"
        accept={USER_IMAGE_UPLOAD_ACCEPT}
        loading={preparing}
        loadingLabel="Preparing image…"
        onChoose={prepare}
      >
        {imageUrl ? "Change image" : "Choose image"}
      </FileButton>
      {imageUrl && (
        <IconButton aria-label="Remove ingredient image" title="Remove ingredient image" onClick={onRemove}>
          <Trash2 />
        </IconButton>
      )}
    </div>
  );
}
