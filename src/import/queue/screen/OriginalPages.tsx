import { useEffect, useState } from "react";
import { messageOf } from "../../../base/errors";
import { ModalDialog, Notice } from "../../../shell/ui";
import { readRecipeSourcePhotos } from "../../../storage/media/records/sourceMedia";
import { OriginalImageViewer } from "../../../storage/media/screen/ImageViewer";
import { StoredPicture } from "../../../storage/media/screen/StoredPicture";

/** The way to the photos that a recipe is read from. */
export function OriginalPages({ captureId }: { captureId: string }) {
  const [pages, setPages] = useState<readonly Blob[]>([]);
  const [error, setError] = useState("");
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    let isWanted = true;
    readRecipeSourcePhotos(captureId).then(
      (photos) => isWanted && setPages(photos),
      (cause) => isWanted && setError(messageOf(cause, "The original photo could not be opened.")),
    );
    return () => {
      isWanted = false;
    };
  }, [captureId]);
  if (error) return <Notice tone="warning">{error}</Notice>;
  const [first] = pages;
  if (!first) return null;
  return (
    <>
      <button type="button" className="pv-photo-link" onClick={() => setOpen(true)}>
        <StoredPicture picture={first} alt="" />
        <span>See original recipe photograph</span>
      </button>
      <ModalDialog open={isOpen} title="Original recipe photos" onClose={() => setOpen(false)}>
        {pages.map((page, at) => (
          <OriginalImageViewer key={at} src={page} alt={`Original recipe page ${at + 1}`} />
        ))}
      </ModalDialog>
    </>
  );
}
