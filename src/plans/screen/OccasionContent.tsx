import { CircleMinus, NotebookPen, Pencil, Plus, Trash2 } from "lucide-react";
import { useRef } from "react";
import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import type { MissingIngredientLine } from "../../recipes/availability/availabilityRecords";
import { EXCLUDED_INGREDIENTS_MESSAGE } from "../../recipes/exclusions";
import { RecipeListStatusBox } from "../../recipes/screen/RecipeListStatusBox";
import {
  ActionButtonSecondary,
  FilterChip,
  IconButton,
  joinClasses,
  type ListLayout,
  type Say,
  SectionCard,
} from "../../shell/ui";
import { formatAmount } from "../../shopping/compactQuantity";
import { withStoredData } from "../../storage/withStoredData";
import { updateOccasionRecipeNotes } from "../itemEditing";
import type { OccasionIngredientItem, OccasionRecipeItem, RecipeOccasion } from "../planRecords";
import { readOccasionIngredients } from "../recipeOccasions";
import { CookButton, PlannedRecipeButton, type PlannedView, titleOf, UseButton } from "./PlannedItems";
import { RECIPE_GONE } from "./planTexts";
import { useTypedNotes } from "./useTypedNotes";

type OccasionContentProps = {
  plan: RecipeOccasion;
  view: PlannedView;
  layout: ListLayout;
  onReviewRecipe: (recipeId: string) => void;
  onOpenPantryIngredient?: ((name: string) => void) | undefined;
  say: Say;
};

/** The recipes and ingredients of an occasion. */
export function OccasionContent(props: OccasionContentProps) {
  const { plan, view, layout } = props;
  const recipes = plan.items.filter((item) => !view.isGone(item));
  const ingredients = readOccasionIngredients(plan);
  return (
    <div className="pv-columns pv-plan-body">
      {recipes.length === 0 && (
        <p className="pv-body-muted">
          {ingredients.length === 0 ? "Add recipes or ingredients when you are ready." : "No recipes yet."}
        </p>
      )}
      {recipes.length > 0 && layout === "cards" && (
        <div className="pv-plan-recipes">
          {recipes.map((item) => (
            <OccasionRecipe key={item.id} {...props} item={item} />
          ))}
        </div>
      )}
      {recipes.length > 0 && layout === "list" && (
        <ul className="pv-section-card pv-list">
          {recipes.map((item) => (
            <OccasionRecipeRow key={item.id} {...props} item={item} />
          ))}
        </ul>
      )}
      <SectionCard className="pv-list-card">
        <div className="pv-section-header">
          <h2 className="pv-section-title">Ingredients</h2>
          <ActionButtonSecondary className="pv-compact" onClick={() => view.open({ kind: "ingredient" })}>
            <Plus />
            Add ingredient
          </ActionButtonSecondary>
        </div>
        <ul className="pv-list">
          {ingredients.map((item) => (
            <OccasionIngredient key={item.id} item={item} view={view} />
          ))}
        </ul>
      </SectionCard>
    </div>
  );
}

type RecipeProps = OccasionContentProps & { item: OccasionRecipeItem };

function OccasionRecipe({ plan, item, view, onOpenPantryIngredient, say }: RecipeProps) {
  const card = view.cardOf(item);
  const isLacking = card && !view.isCooked(item);
  const missing = isLacking ? listDistinct(card.missingFromPantryIngredients, card.insufficientStockIngredients) : [];
  return (
    <article
      className={joinClasses("pv-section-card pv-plan-recipe", card && view.hasExcluded(card) && "pv-planned-done")}
    >
      <div className="pv-planned">
        <PlannedRecipeButton item={item} view={view} hasServings />
      </div>
      <div className="pv-planned-tools">
        <RecipeTools item={item} view={view} />
      </div>
      {missing.length > 0 && (
        <div className="pv-missing">
          <h3>Missing</h3>
          {missing.slice(0, MOST_MISSING).map((line) => (
            <FilterChip
              key={describe(line)}
              tone="warning"
              disabled={!onOpenPantryIngredient}
              onClick={() => onOpenPantryIngredient?.(line.name)}
            >
              {describe(line)}
            </FilterChip>
          ))}
          {missing.length > MOST_MISSING && (
            <span className="pv-body-muted">+{missing.length - MOST_MISSING} more</span>
          )}
        </div>
      )}
      <Notes occasionId={plan.id} item={item} title={titleOf(item, card)} say={say} />
    </article>
  );
}

const MOST_MISSING = 3;

function listDistinct(...lists: readonly (readonly MissingIngredientLine[])[]): MissingIngredientLine[] {
  return [...new Map(lists.flat().map((line) => [describe(line).toLowerCase(), line])).values()];
}

function describe({ quantity, unit, name }: MissingIngredientLine): string {
  const amount = Number(quantity) > 0 ? formatAmount(Number(quantity), unit) : "";
  return `${amount} ${name}`.trim();
}

function RecipeTools({ item, view }: { item: OccasionRecipeItem; view: PlannedView }) {
  const title = titleOf(item, view.cardOf(item));
  const remove = `Remove ${title} from this occasion`;
  return (
    <>
      <ActionButtonSecondary
        className="pv-compact"
        aria-label={`Edit servings for ${title}`}
        onClick={() => view.open({ kind: "servings", item })}
      >
        {countOf(item.servings, "serving")}
      </ActionButtonSecondary>
      <CookButton item={item} view={view} />
      <IconButton
        className="pv-danger"
        aria-label={remove}
        title={remove}
        onClick={() => view.open({ kind: "remove-recipe", item })}
      >
        <CircleMinus />
      </IconButton>
    </>
  );
}

type NotesProps = { occasionId: string; item: OccasionRecipeItem; title: string; say: Say };

/** Notes for the cook, which may be written at any time. They are saved when the field is left. */
function Notes({ occasionId, item, title, say }: NotesProps) {
  const notes = useTypedNotes(item.notes ?? "");
  const { text, isUnsaved } = notes;
  /** The text that is being saved. What is written meanwhile is saved after it. */
  const sent = useRef<string>(undefined);
  const keep = async () => {
    if (!isUnsaved || text === sent.current) return;
    sent.current = text;
    try {
      const edit = { occasionId, occasionItemId: item.id, notes: text };
      const { status } = await withStoredData(() => updateOccasionRecipeNotes(edit));
      if (status === "missing") say(RECIPE_GONE, "danger");
      else notes.settle(text);
    } catch (error) {
      say(messageOf(error, "The notes could not be saved. Please try again."), "danger");
    }
    if (sent.current === text) sent.current = undefined;
  };
  return (
    <div className="pv-field">
      <label className="pv-field">
        <span>Notes</span>
        <textarea
          className="pv-input pv-notes-input"
          rows={3}
          aria-label={`Notes for ${title}`}
          placeholder="No notes added yet."
          value={text}
          onChange={(event) => notes.change(event.target.value)}
          onBlur={keep}
        />
      </label>
      {notes.notice}
      {isUnsaved && (
        <ActionButtonSecondary className="pv-compact" aria-label={`Save notes for ${title}`} onClick={keep}>
          Save
        </ActionButtonSecondary>
      )}
    </div>
  );
}

function OccasionRecipeRow({ item, view, onReviewRecipe }: RecipeProps) {
  const card = view.cardOf(item);
  const title = titleOf(item, card);
  const isExcluded = card !== undefined && view.hasExcluded(card);
  const notes = item.notes?.trim() ? "Edit notes" : "Add notes";
  return (
    <li
      className={joinClasses("pv-row pv-row-tight", isExcluded && "pv-row-excluded")}
      title={isExcluded ? EXCLUDED_INGREDIENTS_MESSAGE : undefined}
    >
      <button type="button" className="pv-row-text" disabled={!card} onClick={() => view.onOpenRecipe(item)}>
        <strong>{title}</strong>
        {isExcluded && <small>Excluded ingredients</small>}
      </button>
      {card && <RecipeListStatusBox recipe={card} onReview={() => onReviewRecipe(card.id)} />}
      <IconButton aria-label={`${notes} for ${title}`} title={notes} onClick={() => view.open({ kind: "notes", item })}>
        <NotebookPen />
      </IconButton>
      <RecipeTools item={item} view={view} />
    </li>
  );
}

function OccasionIngredient({ item, view }: { item: OccasionIngredientItem; view: PlannedView }) {
  const { ingredientName: name } = item;
  const isUsed = item.consumedAt !== undefined;
  const isExcluded = !isUsed && view.isExcluded(item.ingredientId);
  const edit = `Edit amount for ${name}`;
  const remove = `Remove ${name} from this meal`;
  return (
    <li className={joinClasses("pv-row pv-row-tight", (isUsed || isExcluded) && "pv-planned-done")}>
      <span className="pv-row-text">
        <strong>{name}</strong>
        <small>
          {item.quantity} {item.unit}
          {isExcluded && " · Excluded"}
        </small>
      </span>
      <UseButton item={item} view={view} place="this occasion" />
      <span className="pv-icon-group">
        <IconButton
          aria-label={edit}
          title={edit}
          disabled={isUsed}
          onClick={() => view.open({ kind: "ingredient", item })}
        >
          <Pencil />
        </IconButton>
        <IconButton aria-label={remove} title={remove} onClick={() => view.open({ kind: "remove-ingredient", item })}>
          <Trash2 />
        </IconButton>
      </span>
    </li>
  );
}
