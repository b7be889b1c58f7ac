import { useState } from "react";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { OriginalRecipeDialog } from "../../recipes/screen/view/picture/OriginalRecipeDialog";
import { PhotosAction, SourceAction } from "../../recipes/screen/view/picture/SourceAction";
import { useRecipeOrigin } from "../../recipes/screen/view/picture/useRecipeOrigin";
import { VideoPlayer } from "../../recipes/screen/view/picture/VideoPlayer";

/** The way to the photos, the page or the video that tell what no written step does. */
export function SourceGuidance({ recipe }: { recipe: SavedRecipe }) {
  const origin = useRecipeOrigin(recipe);
  const [opened, setOpened] = useState<"photos" | "video">();
  const close = () => setOpened(undefined);
  if (!origin.link && origin.photos.length === 0) return null;
  return (
    <div className="pv-cluster">
      {origin.photos.length > 0 && <PhotosAction title={recipe.title} onOpen={() => setOpened("photos")} />}
      <SourceAction origin={origin} onPlay={() => setOpened("video")} />
      {opened === "photos" && <OriginalRecipeDialog photos={origin.photos} onClose={close} />}
      {opened === "video" && <VideoPlayer title={recipe.title} embedUrl={origin.embedUrl} onClose={close} />}
    </div>
  );
}
