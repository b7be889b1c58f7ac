import { useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { createPrefixedId } from "../../base/ids";
import {
  completeCooking,
  completePlanningRecipe,
  markPlanningRecipeFulfilled,
  markTodaysDishCooked,
} from "../../plans/planLinks";
import type { PlannedRecipeLink } from "../../plans/planRecords";
import { readRecipeOccasions } from "../../plans/recipeOccasions";
import { isPhotoOrVideoOnlyRecipe } from "../../recipes/books/holdingBooks";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { useSaving } from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import { previewStoredDeduction } from "../deduction/commitDeduction";
import {
  CookDeductionConfirmationRequired,
  type CookDeductionPreview,
  type CookDeductionResult,
} from "../deduction/deductionRecords";
import {
  applyCookIngredientChoices,
  type CookIngredientAlternatives,
  listCookIngredientAlternatives,
} from "../deduction/ingredientAlternatives";
import {
  applyPastaChoice,
  findFreshDriedPastaChoice,
  type PastaChoice,
  type PastaForm,
} from "../deduction/pastaChoice";

/** What the user said was used, where the recipe leaves it open. */
interface Answers {
  readonly form?: PastaForm;
  readonly alternatives?: readonly CookIngredientAlternatives[];
  readonly selections?: readonly string[];
}

type FinishingDialog =
  | { readonly kind: "pasta"; readonly choice: PastaChoice }
  | { readonly kind: "ingredients"; readonly alternatives: readonly CookIngredientAlternatives[] }
  | { readonly kind: "review"; readonly preview: CookDeductionPreview }
  | { readonly kind: "complete"; readonly result: CookDeductionResult }
  | { readonly kind: "manual"; readonly planName: string | undefined };

export type Finishing = ReturnType<typeof useFinishing>;

/** "Made This": settles what the recipe leaves open, and takes the stock once. */
export function useFinishing(
  recipe: SavedRecipe,
  servings: number,
  planned: (PlannedRecipeLink & { readonly servings: number }) | undefined,
  onMade: () => void,
) {
  const [sourceId] = useState(() => createPrefixedId("cook-session"));
  const [dialog, setDialog] = useState<FinishingDialog>();
  const [error, setError] = useState("");
  const [isSaved, setSaved] = useState(false);
  const [isSaving, save] = useSaving();
  /** The answers given so far, and what the preview on show was made of. */
  const answers = useRef<Answers>({});
  const reviewed = useRef("");
  /** What is taken has to be seen first. */
  const isShownFirst = useRef(false);

  /** The recipe as it was cooked, or the question that has to be answered first. */
  const settle = (): SavedRecipe | FinishingDialog => {
    const { form, alternatives, selections = [] } = answers.current;
    const pasta = findFreshDriedPastaChoice(recipe);
    if (pasta && !form) return { kind: "pasta", choice: pasta };
    const used = pasta && form ? applyPastaChoice(recipe, pasta, form) : recipe;
    const open = listCookIngredientAlternatives(used);
    if (open.length === 0) return used;
    // Answers to other questions, asked before the recipe changed, are no answers.
    if (JSON.stringify(open) !== JSON.stringify(alternatives)) return { kind: "ingredients", alternatives: open };
    return applyCookIngredientChoices(used, open, selections);
  };

  const commit = (confirmedPreview?: CookDeductionPreview) =>
    save(
      async () => {
        if (isSaved) return;
        setError("");
        const used = settle();
        if ("kind" in used) {
          setDialog(used);
          return;
        }
        const plan = planned && readRecipeOccasions().find(({ id }) => id === planned.occasionId);
        const cooked = { recipe: used, servings, sourceId, excludedIngredientIds: plan?.excludedIngredientIds };
        const content = JSON.stringify([used.ingredients, servings]);
        if (confirmedPreview && content !== reviewed.current) {
          reviewed.current = content;
          setDialog({ kind: "review", preview: previewStoredDeduction(cooked) });
          setError("The recipe changed. Review the updated stock amounts before finishing cooking.");
          return;
        }
        reviewed.current = content;
        if (isShownFirst.current && !confirmedPreview) {
          setDialog({ kind: "review", preview: previewStoredDeduction(cooked) });
          return;
        }
        const result = await withStoredData(() =>
          planned
            ? completePlanningRecipe(planned, used, planned.servings, { confirmedPreview })
            : completeCooking(cooked, { confirmedPreview }),
        );
        setSaved(true);
        onMade();
        setDialog({ kind: "complete", result });
      },
      (failure) => {
        const isReview = failure instanceof CookDeductionConfirmationRequired;
        if (isReview) setDialog({ kind: "review", preview: failure.preview });
        // The first review needs no excuse.
        if (!isReview || confirmedPreview) {
          setError(messageOf(failure, "Cooking could not be saved. Try again; stock was not deducted twice."));
        }
      },
    );

  /** Nobody knows what was used. Only the plan hears of it. */
  const finishPlain = () =>
    save(
      async () => {
        setError("");
        const planName = await withStoredData(() => {
          if (!planned) return markTodaysDishCooked(recipe.id);
          const { occasions } = markPlanningRecipeFulfilled(planned);
          return occasions.find(({ id }) => id === planned.occasionId)?.name;
        });
        setSaved(true);
        onMade();
        setDialog({ kind: "manual", planName });
      },
      () => setError("The planned meal could not be marked finished. No Pantry stock changed. Try Finished again."),
    );

  return {
    dialog,
    error,
    isSaved,
    isSaving,
    /** Shows first what will be taken, where the press may be a mistake. */
    finish(mayBeMistake: boolean) {
      answers.current = {};
      isShownFirst.current = mayBeMistake;
      if (isPhotoOrVideoOnlyRecipe(recipe)) void finishPlain();
      else void commit();
    },
    answer(given: Answers) {
      answers.current = { ...answers.current, ...given };
      setDialog(undefined);
      void commit();
    },
    confirm: (preview: CookDeductionPreview) => void commit(preview),
    close() {
      setDialog(undefined);
      setError("");
    },
  };
}
