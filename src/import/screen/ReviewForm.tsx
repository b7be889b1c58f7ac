import { type ComponentProps, type Ref, useRef, useState } from "react";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { FormSection, SectionCard, TextAreaField } from "../../shell/ui";
import { AiRecipeCrossCheckPanel } from "../crossCheck/screen/AiRecipeCrossCheckPanel";
import { isDirectWrittenRecipeDraft } from "../drafts/importDraft";
import type { EditReview } from "../editReview";
import { AdvancedCard } from "./AdvancedCard";
import { DetailsCard } from "./DetailsCard";
import { IngredientsCard } from "./IngredientsCard";
import { MethodCard } from "./MethodCard";
import { ReviewGuide } from "./ReviewGuide";
import "../../recipes/screen/editor/editor.css";
import "./review.css";

type ReviewFormProps = {
  frame?: Ref<HTMLElement>;
  /** The recipe as the import has brought it. */
  original: SavedRecipe;
  recipe: SavedRecipe;
  status: string;
  isBasic: boolean;
  isFirstRecipe: boolean;
  edit: EditReview;
  say: (status: string) => void;
  /** Leaves the page for the sign-in to the user's AI account, and finds the review here again. */
  onSignIn: (recipe: SavedRecipe) => Promise<void>;
};

/** The imported recipe, part by part. Every change goes to the screen, which keeps it. */
export function ReviewForm({
  frame,
  original,
  recipe,
  status,
  isBasic,
  isFirstRecipe,
  edit,
  say,
  onSignIn,
}: ReviewFormProps) {
  const cards = useRef<HTMLDivElement>(null);
  // What a page states itself needs no second opinion.
  const isCheckable = !isDirectWrittenRecipeDraft(original);
  const crossCheck = { original, recipe, edit, onSignIn };
  return (
    <section
      ref={frame}
      className={isBasic ? "pv-import-review-content pv-columns pv-columns-side-first" : "pv-import-review-content"}
      data-provendi-recipe-review-id={original.id}
    >
      {isBasic && <ReviewGuide isFirstRecipe={isFirstRecipe} onGoTo={(place) => goTo(cards.current, place)} />}
      <div ref={cards} className="pv-stack">
        <DetailsCard recipe={recipe} status={status} edit={edit} />
        {isCheckable && !isBasic && (
          <SectionCard>
            <AiRecipeCrossCheckPanel {...crossCheck} />
          </SectionCard>
        )}
        <IngredientsCard rows={recipe.ingredients} edit={edit} say={say} />
        <MethodCard instructions={recipe.instructions} instructionGroups={recipe.instructionGroups} edit={edit} />
        {isCheckable && isBasic && <OptionalCheck {...crossCheck} />}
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

/** For people who haven't imported often: out of the way, until they ask for it. */
function OptionalCheck(crossCheck: ComponentProps<typeof AiRecipeCrossCheckPanel>) {
  const [wasOpened, setOpened] = useState(false);
  return (
    <SectionCard className="pv-list-card">
      <details className="pv-details" onToggle={() => setOpened(true)}>
        <summary>Optional: let AI check for mistakes</summary>
        <div className="pv-details-body">
          <p className="pv-body-muted">
            Use this only if you want a second opinion. Nothing changes until you choose which AI suggestions to use.
          </p>
          {wasOpened && <AiRecipeCrossCheckPanel {...crossCheck} />}
        </div>
      </details>
    </SectionCard>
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
