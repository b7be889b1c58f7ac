import { useEffect, useState } from "react";
import { messageOf } from "../../../base/errors";
import { ModalDialog, Notice } from "../../../shell/ui";
import { readRecipeSourceMedia } from "../../../storage/media/records/sourceMedia";
import { OriginalImageViewer } from "../../../storage/media/screen/ImageViewer";

/** The way to the photos that a recipe is read from. */
export function OriginalPages({ captureId }: { captureId: string }) {
  const [pages, setPages] = useState<readonly string[]>([]);
  const [error, setError] = useState("");
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    let isWanted = true;
    readRecipeSourceMedia(captureId).then(
      (media) => isWanted && setPages(media?.imageDataUrls ?? []),
      (cause) => isWanted && setError(messageOf(cause, "The original photo could not be opened.")),
    );
    return () => {
      isWanted = false;
    };
  }, [captureId]);
  if (error) return <Notice tone="warning">{error}</Notice>;
  if (pages.length === 0) return null;
  return (
    <>
      <button type="button" className="pv-photo-link" onClick={() => setOpen(true)}>
        <img src={pages[0]} alt="" />
        <span>See original recipe photograph</span>
      </button>
      <ModalDialog open={isOpen} title="Original recipe photos" onClose={() => setOpen(false)}>
        {pages.map((page, at) => (
          <OriginalImageViewer key={page} src={page} alt={`Original recipe page ${at + 1}`} />
        ))}
      </ModalDialog>
    </>
  );
}
