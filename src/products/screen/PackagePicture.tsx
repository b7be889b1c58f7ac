import { Package } from "lucide-react";
import { useMemo } from "react";
import { readSmallPackagePicture } from "../packagePictures";
import type { ProductProfile } from "../productRecords";
import { RowPicture } from "./RowPicture";

/** The small picture of a saved package. */
export function PackagePicture({ profile }: { profile: ProductProfile | undefined }) {
  const read = useMemo(() => profile && (() => readSmallPackagePicture(profile)), [profile]);
  return <RowPicture read={read} mediaId={profile?.displayImageMediaId} placeholder={<Package />} />;
}
