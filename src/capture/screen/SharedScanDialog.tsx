import { useEffect, useState } from "react";
import { messageOf } from "../../base/errors";
import { readNativeScans } from "../../products/scans/nativeScans";
import { readScanFacts, type ScanFacts } from "../../products/scans/scanNames";
import { ModalDialog, Notice, SecondaryButton } from "../../shell/ui";
import { readScanPhotos } from "../../storage/media/scanPhotoSets";
import { StoredPicture } from "../../storage/media/screen/StoredPicture";
import { BrandAndSize } from "./BrandAndSize";

type SharedScanDialogProps = { scanId: string; returnLabel: string; onReturn: () => void };

/** A saved scan: what is known of it, and its photos. */
export function SharedScanDialog({ scanId, returnLabel, onReturn }: SharedScanDialogProps) {
  const scan = readNativeScans().value.find(({ id }) => id === scanId);
  const [photos, setPhotos] = useState<readonly Blob[]>();
  const [error, setError] = useState("");
  const mediaId = scan?.nativeScanMediaId;

  useEffect(() => {
    let isOpen = true;
    readScanPhotos(mediaId ?? "").then(
      (found) => isOpen && setPhotos(found),
      (cause) => isOpen && setError(messageOf(cause, "The photos of this scan could not be read.")),
    );
    return () => {
      isOpen = false;
    };
  }, [mediaId]);

  const { name, barcode, ...facts }: ScanFacts = scan ? readScanFacts(scan) : { name: "Saved scan" };
  return (
    <ModalDialog
      open
      title={name}
      onClose={onReturn}
      footer={<SecondaryButton onClick={onReturn}>{returnLabel}</SecondaryButton>}
    >
      {!scan && <p role="status">This shared scan is no longer available.</p>}
      <BrandAndSize {...facts} />
      {barcode && name !== `Barcode ${barcode}` && <p className="pv-body-muted">Barcode {barcode}</p>}
      {error && <Notice tone="danger">{error}</Notice>}
      {scan && photos?.length === 0 && <p role="status">Scan photos are still syncing. Try again shortly.</p>}
      <div className="pv-scan-originals">
        {photos?.map((photo, at) => (
          <StoredPicture key={at} picture={photo} alt={`Original scan photo ${at + 1}`} />
        ))}
      </div>
    </ModalDialog>
  );
}
