import { ImagePlus, Trash2 } from "lucide-react";
import { useRef } from "react";
import { messageOf } from "../../base/errors";
import { FileButton, IconButton } from "../../shell/ui";
import { prepareIngredientPhoto, USER_IMAGE_UPLOAD_ACCEPT } from "../../storage/media/imagePreparation";

type PictureFieldProps = {
  imageUrl: string;
  /** It is only seen where the product's own photo can't be shown. */
  isFallback?: boolean;
  preparing: boolean;
  onPreparing: (preparing: boolean) => void;
  onChange: (imageUrl: string) => void;
  onRemove: () => void;
  onError: (message: string) => void;
};

/** The picture that a household gives an ingredient of its own. */
export function PictureField({
  imageUrl,
  isFallback = false,
  preparing,
  onPreparing,
  onChange,
  onRemove,
  onError,
}: PictureFieldProps) {
  const chooseText = isFallback ? "Choose fallback image" : "Choose image";
  const changeText = isFallback ? "Change fallback image" : "Change image";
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
        {imageUrl ? changeText : chooseText}
      </FileButton>
      {imageUrl && (
        <IconButton aria-label="Remove ingredient image" title="Remove ingredient image" onClick={onRemove}>
          <Trash2 />
        </IconButton>
      )}
    </div>
  );
}
