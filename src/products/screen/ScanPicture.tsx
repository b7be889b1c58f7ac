import { ScanBarcode } from "lucide-react";
import { useMemo } from "react";
import { createRecipeMediaThumbnailDataUrl } from "../../storage/media/images/thumbnails";
import { readScanPhoto } from "../../storage/media/scanPhotoSets";
import { readAsDataUrl } from "../../storage/media/vault/vaultObject";
import type { NativeScan } from "../scans/scanRecords";
import { RowPicture } from "./RowPicture";

/** A scan's front, or its first page. */
export function ScanPicture({ scan: { nativeScanMediaId: mediaId = "", captureTask } }: { scan: NativeScan }) {
  const at = Math.max(0, captureTask?.photoRoles.indexOf("front") ?? 0);
  const read = useMemo(() => () => readSmall(mediaId, at), [mediaId, at]);
  return <RowPicture read={read} placeholder={<ScanBarcode />} />;
}

async function readSmall(mediaId: string, at: number): Promise<string | undefined> {
  const photo = await readScanPhoto(mediaId, at);
  return photo && createRecipeMediaThumbnailDataUrl(await readAsDataUrl(photo));
}
