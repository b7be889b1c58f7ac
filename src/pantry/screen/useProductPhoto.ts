import { useCallback, useEffect, useState } from "react";
import { readSmallPackagePicture } from "../../products/packagePictures";
import { findOnlyPackage } from "../../products/packageViews";
import { PRODUCT_KEY, readProductCatalogue } from "../../products/productCatalogue";
import { useStored } from "../../shell/useStored";
import { followPictures } from "../../storage/media/arrivals";

/**
 * The photo of the one product that stands behind an ingredient of the household's own, also one that somebody takes
 * meanwhile. Of two brands, neither can speak for it.
 */
export function useProductPhoto(ingredientId: string): string | undefined {
  const only = useStored(
    PRODUCT_KEY,
    useCallback(() => findOnlyPackage(ingredientId, readProductCatalogue().value), [ingredientId]),
  );
  const [photo, setPhoto] = useState<string>();
  useEffect(() => {
    let isCurrent = true;
    const show = async () => {
      const found = only && (await readSmallPackagePicture(only).catch(() => undefined));
      if (isCurrent) setPhoto(found);
    };
    void show();
    const unfollow = followPictures((id) => id === only?.displayImageMediaId && show());
    return () => {
      isCurrent = false;
      unfollow();
    };
  }, [only]);
  return photo;
}
