import { useEffect, useState } from "react";
import type { ProductPhotoRole } from "../../products/scans/scanRecords";
import { ModalDialog, SecondaryButton } from "../../shell/ui";
import { followPictures } from "../../storage/media/arrivals";
import { readScanPhoto } from "../../storage/media/scanPhotoSets";
import { OriginalImageViewer } from "../../storage/media/screen/ImageViewer";
import { StoredPicture } from "../../storage/media/screen/StoredPicture";

const LABELS: Readonly<Record<string, string>> = { barcode: "Barcode", front: "Front", size: "Size", date: "Date" };

export const PHOTO_UNAVAILABLE = "This saved photo is unavailable.";

/** One saved photo, if it can be shown. */
type Evidence = { readonly role: string; readonly photo: Blob | undefined };

/** The photos of a scan, each by itself: a damaged one hides no other. */
export function useScanEvidence(mediaId: string, photoRoles: readonly string[]) {
  const roles = photoRoles.join(" ");
  const [evidence, setEvidence] = useState<readonly Evidence[]>();
  useEffect(() => {
    let isCurrent = true;
    const readOne = async (role: string, at: number): Promise<Evidence> => ({
      role,
      photo: await readScanPhoto(mediaId, at).catch(() => undefined),
    });
    const names = roles.split(" ").filter(Boolean);
    const read = async () => {
      const found = await Promise.all(names.map(readOne));
      if (isCurrent) setEvidence(found);
    };
    void read();
    const unfollow = followPictures((id) => id === mediaId && read());
    return () => {
      isCurrent = false;
      unfollow();
    };
  }, [mediaId, roles]);
  return evidence;
}

type ProductEvidenceProps = {
  evidence: readonly Evidence[] | undefined;
  disabled?: boolean;
  /** Without it the photos are only to be looked at. */
  onReplace?: (role: ProductPhotoRole) => void;
};

export function GuidedProductEvidencePanel({ evidence, disabled, onReplace }: ProductEvidenceProps) {
  const [opened, setOpened] = useState<Evidence>();
  if (!evidence) return <p role="status">Opening saved photos…</p>;
  return (
    <>
      <ul className="pv-evidence">
        {evidence.map((one) => (
          <li key={one.role}>
            {one.photo && (
              <button type="button" aria-label={`Open ${one.role} photo`} onClick={() => setOpened(one)}>
                <StoredPicture picture={one.photo} alt={`${LABELS[one.role]} photo saved for this product`} />
              </button>
            )}
            <span>{LABELS[one.role]}</span>
            {!one.photo && <small role="alert">{PHOTO_UNAVAILABLE}</small>}
            {onReplace && (
              <button
                type="button"
                className="pv-link-button"
                aria-label={`Replace ${one.role} photo`}
                disabled={disabled}
                onClick={() => onReplace(one.role as ProductPhotoRole)}
              >
                Replace
              </button>
            )}
          </li>
        ))}
      </ul>
      {opened?.photo && (
        <ModalDialog
          open
          title="Original photo"
          onClose={() => setOpened(undefined)}
          footer={<SecondaryButton onClick={() => setOpened(undefined)}>Close photo</SecondaryButton>}
        >
          <OriginalImageViewer src={opened.photo} alt={`${LABELS[opened.role]} photo saved for this product`} />
        </ModalDialog>
      )}
    </>
  );
}
