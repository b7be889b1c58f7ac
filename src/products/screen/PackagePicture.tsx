import { Package } from "lucide-react";
import { useEffect, useState } from "react";
import { readRecipeDisplayThumbnailMedia } from "../../storage/media/records/displayMedia";
import { readPackagePicture } from "../packagePictures";
import type { ProductProfile } from "../productRecords";

/** The small picture of a saved package, read when its row is drawn. */
export function PackagePicture({ profile }: { profile: ProductProfile | undefined }) {
  const [picture, setPicture] = useState("");
  useEffect(() => {
    let isCurrent = true;
    setPicture("");
    if (profile)
      readSmall(profile).then(
        (found) => isCurrent && setPicture(found ?? ""),
        () => undefined,
      );
    return () => {
      isCurrent = false;
    };
  }, [profile]);
  return (
    <span className={picture ? "pv-thumb" : "pv-thumb pv-thumb-food"}>
      {picture ? (
        <img src={picture} alt="" />
      ) : (
        <span className="pv-visual-card-placeholder">
          <Package />
        </span>
      )}
    </span>
  );
}

async function readSmall(profile: ProductProfile): Promise<string | undefined> {
  const { displayImageMediaId: id } = profile;
  return id ? (await readRecipeDisplayThumbnailMedia(id))?.thumbnailDataUrl : readPackagePicture(profile);
}
