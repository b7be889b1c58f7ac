import { Check, ChefHat, ChevronDown, ChevronUp, CircleMinus, CookingPot, NotebookPen } from "lucide-react";
import { type ReactNode, useRef, useState } from "react";
import { countOf } from "../../base/text";
import { getIngredientImageUrls } from "../../catalogue/display/pictures";
import type { PantryItem } from "../../pantry/pantryRecords";
import { EXCLUDED_INGREDIENTS_MESSAGE } from "../../recipes/exclusions";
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
import type { PlanningIngredientReadiness } from "../ingredientReadiness";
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
  /** What the recipe costs for so many, while costs are shown. */
  readonly costOf: (item: OccasionRecipeItem) => string | undefined;
  readonly onOpenRecipe: (item: OccasionRecipeItem) => void;
  readonly isCooked: (item: OccasionRecipeItem) => boolean;
  /** Opens Cook for as many as the recipe is planned for. */
  readonly onCook?: ((item: OccasionRecipeItem) => void) | undefined;
  readonly readinessOf: (item: OccasionIngredientItem) => PlanningIngredientReadiness;
  /** Takes an ingredient from the pantry, or puts it back. */
  readonly onToggleUsed?: ((item: OccasionIngredientItem) => void) | undefined;
  /** The ingredient whose use is being saved. */
  readonly busyId: string;
  readonly open: OpenLayer;
}

export function titleOf(item: OccasionRecipeItem, card: FrameworkRecipe | undefined): string {
  return card ? getRecipeTitleWithoutReference(card) : item.recipeTitle || "Deleted recipe";
}

type PlannedRecipeProps = { item: OccasionRecipeItem; view: PlannedView };

/** The press on it opens the recipe for as many as it is planned for. */
export function PlannedRecipeButton({ item, view, hasServings }: PlannedRecipeProps & { hasServings?: boolean }) {
  const frame = useRef<HTMLSpanElement>(null);
  const card = view.cardOf(item);
  const picture = useCardPicture(frame, card ?? NO_PICTURE);
  const title = titleOf(item, card);
  const { showAvailability, showCookingTime, showServings } = view.display;
  const isCooked = view.isCooked(item);
  const cost = view.costOf(item);
  const readiness = card && showAvailability && !isCooked && getReadinessLabel(card);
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
        <FirstLoadingImage
          lazy
          candidates={picture ? [picture] : []}
          placeholder={<RecipePlaceholder title={title} />}
        />
      </span>
      <span className="pv-row-text">
        <strong>{title}</strong>
        <small>
          {readiness && <AvailabilityChip label={readiness} tone={isExcluded ? "neutral" : readinessTone(readiness)} />}
          {isExcluded && <span>Excluded ingredients</span>}
          {isCooked && <span>Cooked</span>}
          {showCookingTime && !isCooked && card?.cookingTimeLabel && <span>{card.cookingTimeLabel}</span>}
          {hasServings && showServings && card && <span>{card.servingsLabel}</span>}
          {cost && !isCooked && <span>{cost}</span>}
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
      place={place}
      isPale={view.isCooked(item) || (card !== undefined && view.hasExcluded(card))}
      main={<PlannedRecipeButton item={item} view={view} />}
    >
      <CookButton item={item} view={view} place={place} />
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

export function CookButton({ item, view, place }: PlannedRecipeProps & { place?: string }) {
  const card = view.cardOf(item);
  if (!card || !view.onCook) return null;
  const label = view.isCooked(item) ? "Cooked" : "Cook";
  return (
    <ActionButtonSecondary
      className="pv-compact"
      aria-label={[label, titleOf(item, card), place && `in ${place}`].filter(Boolean).join(" ")}
      disabled={view.isCooked(item) || view.hasExcluded(card)}
      onClick={() => view.onCook?.(item)}
    >
      <CookingPot />
      {label}
    </ActionButtonSecondary>
  );
}

type UseButtonProps = { item: OccasionIngredientItem; view: PlannedView; place: string };

/** Whether an ingredient can be taken from the pantry, as one word, and the press that takes it or puts it back. */
export function UseButton({ item, view, place }: UseButtonProps) {
  const { ingredientName: name } = item;
  const isUsed = item.consumedAt !== undefined;
  const isExcluded = !isUsed && view.isExcluded(item.ingredientId);
  const { status, message } = view.readinessOf(item);
  const isBlocked = !isUsed && (isExcluded || status !== "ready");
  const state = describeUse(item, view);
  if (!view.onToggleUsed) return null;
  const action = isUsed ? `Restore ${name} to Ready` : isBlocked ? `${state} for ${name}` : `Mark ${name} used`;
  const reason = isExcluded ? "This ingredient is excluded from the meal plan." : message;
  return (
    <ActionButtonSecondary
      className="pv-compact"
      aria-label={`${action} in ${place}`}
      aria-pressed={isUsed}
      title={isBlocked ? reason : undefined}
      disabled={view.busyId !== "" || isBlocked}
      onClick={() => view.onToggleUsed?.(item)}
    >
      {isUsed && <Check />}
      {view.busyId === item.id ? "Saving…" : state}
    </ActionButtonSecondary>
  );
}

const READINESS = { ready: "Ready", "no-stock": "No stock", "check-amount": "Check amount" };

function describeUse(item: OccasionIngredientItem, view: PlannedView): string {
  if (item.consumedAt) return "Used";
  return view.isExcluded(item.ingredientId) ? "Excluded" : READINESS[view.readinessOf(item).status];
}

/** An ingredient in a meal. */
export function PlannedIngredient({ item, view, place }: PlacedProps & { item: OccasionIngredientItem }) {
  const { ingredientName: name, ingredientId: id } = item;
  const isExcluded = view.isExcluded(id);
  const isUsed = item.consumedAt !== undefined;
  const isReady = !isUsed && !isExcluded && view.readinessOf(item).status === "ready";
  const edit = () => view.open({ kind: "ingredient", item });
  const amount = `${item.quantity} ${item.unit}`;
  const own = view.ownIngredients.get(id);
  const pictures = getIngredientImageUrls({ id, name, imageUrl: own?.imageUrl, isCustomIngredient: own !== undefined });
  return (
    <Planned
      name={name}
      place={place}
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
              <span className={isReady ? "pv-success" : undefined}>{describeUse(item, view)}</span>
              <span>{amount}</span>
            </small>
          </span>
        </button>
      }
    >
      <UseButton item={item} view={view} place={place} />
      <ActionButtonSecondary
        className="pv-compact"
        aria-label={`Edit amount for ${name} in ${place}`}
        disabled={isUsed || view.busyId !== ""}
        onClick={edit}
      >
        {amount}
      </ActionButtonSecondary>
      <RemoveButton name={name} place={place} onClick={() => view.open({ kind: "remove-ingredient", item })} />
    </Planned>
  );
}

type PlannedProps = { name: string; place: string; isPale: boolean; main: ReactNode; children: ReactNode };

function Planned({ name, place, isPale, main, children }: PlannedProps) {
  const [isOpen, setOpen] = useState(false);
  const label = `${isOpen ? "Hide" : "Show"} tools for ${name}`;
  return (
    <div className={joinClasses("pv-planned", isPale && "pv-planned-done")}>
      {main}
      <IconButton
        aria-label={`${label} in ${place}`}
        title={label}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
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
