import { ChefHat, ChevronDown, ChevronUp, CircleMinus, NotebookPen } from "lucide-react";
import { type ReactNode, useRef, useState } from "react";
import { countOf } from "../../base/text";
import { getIngredientImageUrls } from "../../catalogue/display/pictures";
import type { PantryItem } from "../../pantry/pantryRecords";
import { EXCLUDED_INGREDIENTS_MESSAGE } from "../../recipes/cookingExclusions";
import type { FrameworkRecipe } from "../../recipes/recipeCards";
import { getReadinessLabel, getRecipeTitleWithoutReference } from "../../recipes/screen/recipeTexts";
import { useCardPicture } from "../../recipes/screen/useCardPicture";
import type { RecipeCardDisplay } from "../../settings/deviceSettings";
import {
  ActionButtonSecondary,
  AvailabilityChip,
  FirstLoadingImage,
  IconButton,
  joinClasses,
  RecipePlaceholder,
  readinessTone,
} from "../../shell/ui";
import type { OccasionIngredientItem, OccasionRecipeItem } from "../planRecords";
import type { OpenLayer } from "./planLayers";

/** What all planned things of one plan are drawn from. */
export interface PlannedView {
  readonly cardOf: (item: OccasionRecipeItem) => FrameworkRecipe | undefined;
  /** The recipe isn't in the library any more. One whose card is late still is. */
  readonly isGone: (item: OccasionRecipeItem) => boolean;
  readonly hasExcluded: (recipe: FrameworkRecipe) => boolean;
  readonly isExcluded: (ingredientId: string) => boolean;
  /** The household's own ingredients by id. */
  readonly ownIngredients: ReadonlyMap<string, PantryItem>;
  readonly display: RecipeCardDisplay;
  readonly onOpenRecipe: (item: OccasionRecipeItem) => void;
  readonly open: OpenLayer;
}

export function titleOf(item: OccasionRecipeItem, card: FrameworkRecipe | undefined): string {
  return card ? getRecipeTitleWithoutReference(card) : item.recipeTitle || "Deleted recipe";
}

type PlannedRecipeProps = { item: OccasionRecipeItem; view: PlannedView };

/** The press on it opens the recipe for as many as it is planned for. */
export function PlannedRecipeButton({ item, view }: PlannedRecipeProps) {
  const frame = useRef<HTMLSpanElement>(null);
  const card = view.cardOf(item);
  const picture = useCardPicture(frame, card ?? NO_PICTURE);
  const title = titleOf(item, card);
  const { showAvailability, showCookingTime } = view.display;
  const readiness = card && showAvailability && getReadinessLabel(card);
  const isExcluded = card !== undefined && view.hasExcluded(card);
  return (
    <button
      type="button"
      className="pv-planned-open"
      title={isExcluded ? EXCLUDED_INGREDIENTS_MESSAGE : undefined}
      disabled={!card}
      onClick={() => view.onOpenRecipe(item)}
    >
      <span ref={frame} className="pv-thumb">
        {picture ? <img src={picture} alt="" loading="lazy" decoding="async" /> : <RecipePlaceholder title={title} />}
      </span>
      <span className="pv-row-text">
        <strong>{title}</strong>
        <small>
          {readiness && <AvailabilityChip label={readiness} tone={readinessTone(readiness)} />}
          {isExcluded && <span>Excluded ingredients</span>}
          {showCookingTime && card?.cookingTimeLabel && <span>{card.cookingTimeLabel}</span>}
          {view.isGone(item) && <span>Saved recipe unavailable</span>}
        </small>
      </span>
    </button>
  );
}

const NO_PICTURE = {} as FrameworkRecipe;

type PlacedProps = { view: PlannedView; place: string };

/** A recipe in a meal. Its tools unfold below it. */
export function PlannedRecipe({ item, view, place }: PlannedRecipeProps & PlacedProps) {
  const card = view.cardOf(item);
  const title = titleOf(item, card);
  return (
    <Planned
      name={title}
      isPale={card !== undefined && view.hasExcluded(card)}
      main={<PlannedRecipeButton item={item} view={view} />}
    >
      <ActionButtonSecondary
        className="pv-compact"
        aria-label={`Edit servings for ${title} in ${place}`}
        onClick={() => view.open({ kind: "servings", item })}
      >
        {countOf(item.servings, "serving")}
      </ActionButtonSecondary>
      <IconButton
        aria-label={`Edit notes for ${title} in ${place}`}
        title={item.notes || "Notes"}
        onClick={() => view.open({ kind: "notes", item })}
      >
        <NotebookPen />
      </IconButton>
      <RemoveButton name={title} place={place} onClick={() => view.open({ kind: "remove-recipe", item })} />
    </Planned>
  );
}

/** An ingredient in a meal. */
export function PlannedIngredient({ item, view, place }: PlacedProps & { item: OccasionIngredientItem }) {
  const { ingredientName: name, ingredientId: id } = item;
  const isExcluded = view.isExcluded(id);
  const isUsed = item.consumedAt !== undefined;
  const edit = () => view.open({ kind: "ingredient", item });
  const amount = `${item.quantity} ${item.unit}`;
  const own = view.ownIngredients.get(id);
  const pictures = getIngredientImageUrls({ id, name, imageUrl: own?.imageUrl, isCustomIngredient: own !== undefined });
  return (
    <Planned
      name={name}
      isPale={isExcluded || isUsed}
      main={
        <button type="button" className="pv-planned-open" disabled={isUsed} onClick={edit}>
          <span className="pv-thumb pv-thumb-food">
            <FirstLoadingImage
              lazy
              candidates={pictures}
              placeholder={
                <span className="pv-visual-card-placeholder">
                  <ChefHat />
                </span>
              }
            />
          </span>
          <span className="pv-row-text">
            <strong>{name}</strong>
            <small>
              {isExcluded && !isUsed && <span>Excluded</span>}
              {isUsed && <span>Used</span>}
              <span>{amount}</span>
            </small>
          </span>
        </button>
      }
    >
      <ActionButtonSecondary
        className="pv-compact"
        aria-label={`Edit amount for ${name} in ${place}`}
        disabled={isUsed}
        onClick={edit}
      >
        {amount}
      </ActionButtonSecondary>
      <RemoveButton name={name} place={place} onClick={() => view.open({ kind: "remove-ingredient", item })} />
    </Planned>
  );
}

type PlannedProps = { name: string; isPale: boolean; main: ReactNode; children: ReactNode };

function Planned({ name, isPale, main, children }: PlannedProps) {
  const [isOpen, setOpen] = useState(false);
  const label = `${isOpen ? "Hide" : "Show"} tools for ${name}`;
  return (
    <div className={joinClasses("pv-planned", isPale && "pv-planned-done")}>
      {main}
      <IconButton aria-label={label} title={label} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isOpen ? <ChevronUp /> : <ChevronDown />}
      </IconButton>
      {isOpen && <div className="pv-planned-tools">{children}</div>}
    </div>
  );
}

function RemoveButton({ name, place, onClick }: { name: string; place: string; onClick: () => void }) {
  return (
    <IconButton
      className="pv-danger"
      aria-label={`Remove ${name} from ${place}`}
      title={`Remove ${name} from this meal`}
      onClick={onClick}
    >
      <CircleMinus />
    </IconButton>
  );
}
