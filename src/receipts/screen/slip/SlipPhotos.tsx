import { useState } from "react";
import { ModalDialog } from "../../../shell/ui";
import { OriginalImageViewer } from "../../../storage/media/screen/ImageViewer";
import { StoredPicture } from "../../../storage/media/screen/StoredPicture";
import type { AutomaticShoppingCapture } from "../../receiptRecords";
import { PHOTO_UNAVAILABLE, useScanEvidence } from "../ProductEvidence";

type SlipPhotosProps = { photos: Partial<AutomaticShoppingCapture> & Pick<AutomaticShoppingCapture, "mediaId"> };

/** The way to the slip's photos, which somebody has to look at while typing. */
export function SlipPhotos({ photos: { mediaId = "", pageCount = 1 } }: SlipPhotosProps) {
  const [isOpen, setOpen] = useState(false);
  const pages = useScanEvidence(mediaId, Array<string>(pageCount).fill("page"));
  const first = pages?.[0]?.photo;
  return (
    <>
      <button type="button" className="pv-slip-photos" onClick={() => setOpen(true)}>
        {first && <StoredPicture picture={first} alt="" />}
        <span>See original photos</span>
      </button>
      <ModalDialog open={isOpen} title="Original till-slip photos" onClose={() => setOpen(false)}>
        {pages?.map(({ photo }, at) => (
          <figure key={at}>
            {photo ? (
              <OriginalImageViewer src={photo} alt={`Original till-slip page ${at + 1}`} />
            ) : (
              <p role="alert">{PHOTO_UNAVAILABLE}</p>
            )}
            <figcaption>
              Page {at + 1} of {pages.length}
            </figcaption>
          </figure>
        ))}
      </ModalDialog>
    </>
  );
}
