/*
 * Keeps the recipe whose editor is open, with its mode, in a single state that is undefined while
 * no editor is open. It is set by editing, by adding, or by an effect that brings back an
 * unfinished recipe once the stored ones are loaded.
 */
import { useCallback, useEffect, useEffectEvent, useState } from "react";
import { forgetForm, type UnfinishedForm } from "../../../storage/unfinishedForms";
import { createBlankManualRecipe } from "../../blankRecipe";
import type { SavedRecipe } from "../../recipeRecords";
import type { RecipesScreenProps } from "../recipesScreenProps";
import { isSavedAlready, type UnfinishedRecipe } from "./unfinishedRecipe";

interface EditedRecipe {
  readonly recipe: SavedRecipe;
  readonly mode: "create" | "edit";
  readonly startsAtReview?: boolean;
  readonly unfinished?: UnfinishedForm<UnfinishedRecipe>;
}

/** The recipe whose editor is open, also one that was left unfinished when the browser ended. */
export function useEditedRecipe(screen: RecipesScreenProps) {
  const { recipes, recipesReady, unfinishedRecipe, sessionServings } = screen;
  const [edited, setEdited] = useState<EditedRecipe>();

  const edit = useCallback(
    (id: string, startsAtReview = false) => {
      // An unknown id changes nothing.
      const recipe = recipes.find((candidate) => candidate.id === id);
      if (recipe) setEdited({ recipe, mode: "edit", startsAtReview });
    },
    [recipes],
  );

  // As an effect event it sees the latest recipes without making the effect run again whenever
  // they change.
  const openUnfinished = useEffectEvent((unfinished: UnfinishedForm<UnfinishedRecipe>) => {
    const { mode, opened } = unfinished.content;
    // The stored version goes before the copy kept with the form, which serves when no recipe has
    // that id.
    const stored = recipes.find(({ id }) => id === opened.id);
    if (isSavedAlready(unfinished.content, recipes)) forgetForm(unfinished.id);
    else setEdited({ recipe: stored ?? opened, mode, unfinished });
    // Reported in both cases, also when the form was only forgotten.
    screen.onUnfinishedRecipeOpened();
  });
  useEffect(() => {
    // Before the recipes are ready, one that was already saved would not be found and would open
    // again as unfinished.
    if (unfinishedRecipe && recipesReady) openUnfinished(unfinishedRecipe);
  }, [unfinishedRecipe, recipesReady]);

  return {
    edited,
    edit,
    /** Amounts are typed in for as many as the household cooks for: fewer servings would multiply them on show. */
    add: () => setEdited({ recipe: { ...createBlankManualRecipe(), servings: sessionServings }, mode: "create" }),
    close: () => setEdited(undefined),
  };
}
