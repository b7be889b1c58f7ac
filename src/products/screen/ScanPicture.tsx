import { ScanBarcode } from "lucide-react";
import { useMemo } from "react";
import { createRecipeMediaThumbnailDataUrl } from "../../storage/media/images/thumbnails";
import { readScanPhoto } from "../../storage/media/scanPhotoSets";
import { readAsDataUrl } from "../../storage/media/vault/vaultObject";
import { RowPicture } from "./RowPicture";

/** The photo at this place of a scan, or its first. */
export function ScanPicture({ mediaId = "", at = 0 }: { mediaId: string | undefined; at?: number }) {
  const read = useMemo(() => () => readSmall(mediaId, Math.max(0, at)), [mediaId, at]);
  return <RowPicture read={read} mediaId={mediaId} placeholder={<ScanBarcode />} />;
}

async function readSmall(mediaId: string, at: number): Promise<string | undefined> {
  const photo = await readScanPhoto(mediaId, at);
  return photo && createRecipeMediaThumbnailDataUrl(await readAsDataUrl(photo));
}
