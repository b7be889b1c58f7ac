import { useRef } from "react";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { FormSection, SectionCard, TextAreaField } from "../../shell/ui";
import { AdvancedCard } from "./AdvancedCard";
import { DetailsCard } from "./DetailsCard";
import { IngredientsCard } from "./IngredientsCard";
import { MethodCard } from "./MethodCard";
import { ReviewGuide } from "./ReviewGuide";
import "../../recipes/screen/editor/editor.css";
import "./review.css";

export type EditReview = (change: (recipe: SavedRecipe) => SavedRecipe) => void;

type ReviewFormProps = {
  reviewId: string;
  recipe: SavedRecipe;
  status: string;
  isBasic: boolean;
  isFirstRecipe: boolean;
  edit: EditReview;
  say: (status: string) => void;
};

/** The imported recipe, part by part. Every change goes to the screen, which keeps it. */
export function ReviewForm({ reviewId, recipe, status, isBasic, isFirstRecipe, edit, say }: ReviewFormProps) {
  const cards = useRef<HTMLDivElement>(null);
  return (
    <section
      className={isBasic ? "pv-import-review-content pv-columns pv-columns-side-first" : "pv-import-review-content"}
      data-provendi-recipe-review-id={reviewId}
    >
      {isBasic && <ReviewGuide isFirstRecipe={isFirstRecipe} onGoTo={(place) => goTo(cards.current, place)} />}
      <div ref={cards} className="pv-stack">
        <DetailsCard recipe={recipe} status={status} edit={edit} />
        <IngredientsCard rows={recipe.ingredients} edit={edit} say={say} />
        <MethodCard instructions={recipe.instructions} instructionGroups={recipe.instructionGroups} edit={edit} />
        <SectionCard>
          <FormSection>
            <TextAreaField
              label="Notes"
              value={recipe.notes}
              onChange={(notes) => edit((current) => ({ ...current, notes }))}
            />
          </FormSection>
        </SectionCard>
        <AdvancedCard recipe={recipe} edit={edit} />
      </div>
    </section>
  );
}

/** Scrolls to a card, and then puts the cursor into it: a keyboard on the screen would stop the way there. */
function goTo(cards: HTMLElement | null, place: number): void {
  const card = cards?.children[place];
  card?.scrollIntoView({ behavior: "smooth", block: "start" });
  setTimeout(() => {
    card?.querySelector<HTMLElement>("input, textarea, summary, button")?.focus({ preventScroll: true });
  }, 350);
}
