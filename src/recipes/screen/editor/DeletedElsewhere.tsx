import { useEffect, useState } from "react";
import { Notice } from "../../../shell/ui";
import { withoutLostPhotos } from "../../pictures/lostPhotos";
import type { SavedRecipe } from "../../recipeRecords";

/** Tells whoever has a deleted recipe open what saving it brings back. */
export function DeletedElsewhere({ recipe }: { recipe: SavedRecipe }) {
  const [hasLost, setHasLost] = useState(false);
  useEffect(() => {
    let isShown = true;
    const look = async () => {
      const whole = await withoutLostPhotos(recipe);
      if (isShown) setHasLost(whole !== recipe);
    };
    look().catch(() => undefined);
    return () => {
      isShown = false;
    };
  }, [recipe]);
  return (
    <Notice tone="warning">
      <div>
        This recipe was deleted on another device or in another window. Save it to keep it as it stands here.
        {hasLost && " Its photos are gone."}
      </div>
    </Notice>
  );
}
