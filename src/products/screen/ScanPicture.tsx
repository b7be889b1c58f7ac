import { ScanBarcode } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { createRecipeMediaThumbnailDataUrl } from "../../storage/media/images/thumbnails";
import { readScanPhoto } from "../../storage/media/scanPhotoSets";
import { readAsDataUrl } from "../../storage/media/vault/vaultObject";
import type { NativeScan } from "../scans/scanRecords";

/** A scan's front, or its first page. It is read once its row comes into view. */
export function ScanPicture({ scan }: { scan: NativeScan }) {
  const place = useRef<HTMLSpanElement>(null);
  const [picture, setPicture] = useState("");
  const { nativeScanMediaId: mediaId, captureTask } = scan;
  const at = Math.max(0, captureTask?.photoRoles.indexOf("front") ?? 0);
  useEffect(() => {
    if (!mediaId) return;
    let isCurrent = true;
    const observer = new IntersectionObserver(([seen]) => {
      if (!seen?.isIntersecting) return;
      observer.disconnect();
      readSmall(mediaId, at).then(
        (found) => isCurrent && setPicture(found),
        () => undefined,
      );
    });
    observer.observe(place.current!);
    return () => {
      isCurrent = false;
      observer.disconnect();
    };
  }, [mediaId, at]);
  return (
    <span ref={place} className={picture ? "pv-thumb" : "pv-thumb pv-thumb-food"}>
      {picture ? (
        <img src={picture} alt="" />
      ) : (
        <span className="pv-visual-card-placeholder">
          <ScanBarcode />
        </span>
      )}
    </span>
  );
}

async function readSmall(mediaId: string, at: number): Promise<string> {
  const photo = await readScanPhoto(mediaId, at);
  return photo ? createRecipeMediaThumbnailDataUrl(await readAsDataUrl(photo)) : "";
}
