import { useEffect, useState } from "react";
import { readSmallPackagePicture } from "../../products/packagePictures";
import { listPackagesOf } from "../../products/packageViews";
import { readProductCatalogue } from "../../products/productCatalogue";

/**
 * The photo of the one product that stands behind an ingredient of the household's own. Of two brands, neither can speak
 * for it.
 */
export function useProductPhoto(ingredientId: string, isOwn: boolean): string | undefined {
  const [photo, setPhoto] = useState<string>();
  useEffect(() => {
    const packages = isOwn ? listPackagesOf(ingredientId, readProductCatalogue().value) : [];
    const [only, ...others] = packages;
    if (!only || others.length > 0) return;
    let isCurrent = true;
    readSmallPackagePicture(only).then(
      (found) => isCurrent && setPhoto(found),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [ingredientId, isOwn]);
  return photo;
}
