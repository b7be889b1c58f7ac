/*
 * Draws the recipe's picture, or a placeholder button, above its times and the edit and source
 * actions. The address that failed to load is remembered instead of a plain flag, so a new address
 * is tried again without any reset. A press on either form leads to the options through the same
 * callback. Progress of a change is shown here only while the options are closed, since that
 * dialog shows the status itself.
 */
import { Pencil } from "lucide-react";
import { useState } from "react";
import { RecipePlaceholder, SecondaryButton, SectionCard } from "../../../../shell/ui";
import { RecipeImageViewer } from "../../../../storage/media/screen/ImageViewer";
import type { SavedRecipe } from "../../../recipeRecords";
import { RecipeTimingSummary } from "../RecipeTimingSummary";
import { PictureStatus } from "./PictureStatus";
import { PhotosAction, SourceAction } from "./SourceAction";
import type { PictureTools } from "./usePictureTools";
import type { RecipeOrigin } from "./useRecipeOrigin";

type RecipePictureProps = {
  recipe: SavedRecipe;
  /** The address of the picture on show; empty without one. */
  picture: string;
  origin: RecipeOrigin;
  /**
   * Undefined when the recipe can't be saved; the picture can then be seen but not turned.
   */
  tools: PictureTools;
  /**
   * The caller holds this state; here it is passed to the viewer and keeps the progress notice
   * from showing twice.
   */
  optionsOpen: boolean;
  onOpenOptions: () => void;
  onPlay: () => void;
  onOpenPhotos: () => void;
  onEdit?: (() => void) | undefined;
};

/** The recipe's picture with its times, and the way to where it came from. */
export function RecipePicture({ recipe, picture, origin, tools, optionsOpen, ...props }: RecipePictureProps) {
  /** A picture from the web may be gone by now. */
  const [broken, setBroken] = useState("");
  const isBusy = tools?.status?.isBusy ?? false;
  // One reason is enough to offer the options: a picture that can be changed, a photo or a link.
  // With none of them the viewer gets no callback and the placeholder is disabled. A recipe that
  // can't be saved but has one photo still opens them.
  const hasOptions = tools !== undefined || origin.photos.length > 0 || origin.link !== undefined;
  return (
    <SectionCard className="pv-picture-card">
      <div className="pv-hero">
        {picture && picture !== broken ? (
          <RecipeImageViewer
            fills
            src={picture}
            alt={`Recipe image for ${recipe.title}`}
            onBroken={() => setBroken(picture)}
            onOpenOptions={hasOptions ? props.onOpenOptions : undefined}
            optionsOpen={optionsOpen}
            onRotate={tools && (() => tools.turn(picture))}
            busy={isBusy}
          />
        ) : (
          <button
            type="button"
            className="pv-hero-empty"
            aria-label={`Open image options for ${recipe.title}`}
            title="Click or tap on the image for more options"
            disabled={!hasOptions || isBusy}
            onClick={props.onOpenOptions}
          >
            <RecipePlaceholder title={recipe.title} />
          </button>
        )}
      </div>
      {isBusy && !optionsOpen && <PictureStatus tools={tools} />}
      <RecipeTimingSummary
        timing={recipe.timing}
        action={
          <>
            {props.onEdit && (
              <SecondaryButton className="pv-compact" onClick={props.onEdit}>
                <Pencil />
                Edit
              </SecondaryButton>
            )}
            <SourceAction className="pv-compact" origin={origin} onPlay={props.onPlay} />
            {!origin.link && origin.photos.length > 0 && (
              <PhotosAction className="pv-compact" title={recipe.title} onOpen={props.onOpenPhotos} />
            )}
          </>
        }
      />
    </SectionCard>
  );
}
