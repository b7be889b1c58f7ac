/*
 * Builds the changes of a recipe's place as PlaceChange objects: a question with its labels, and a
 * run that does the work once it is called. Building one changes nothing in storage. The wording
 * of the question is settled from the recipe as it is then, while run works by id on what is
 * stored when it is called. A run returns its sentence on success and throws an Error with a
 * sentence for the user when the change is refused.
 */
import type { PlaceChange } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { IMPORTED_RECIPES_BOOK_ID } from "../../books/builtInRecipeBooks";
import { describeRecipeBookPlace, isRecipeAtDestination, type RecipeBookDestination } from "../../books/destinations";
import { readRecipeBookStructure } from "../../books/recipeBookStructure";
import { getRecipeBookPlacements } from "../../recipeBooks";
import { fileRecipes, takeStoredRecipeFromPlace } from "../../recipeFiling";
import type { SavedRecipe } from "../../recipeRecords";
import { deleteSavedRecipes } from "../../vault/deleteRecipe";
import { NEEDED_BY_UNREADABLE_PLAN } from "../deleteRecipe";

export const RECIPE_GONE = "That recipe could not be found. Refresh the page and try again.";

/**
 * Adding to a book where the recipe already has a place moves it within that book. Going from one
 * chapter to another of the same book, the question says which place it leaves; a recipe that
 * stands only in other books gets the plain wording.
 */
export function addToBook(recipe: SavedRecipe, destination: RecipeBookDestination): PlaceChange {
  const { id, title } = recipe;
  const { label } = destination;
  // In one book a recipe stands at one place.
  const left = getRecipeBookPlacements(recipe).find(({ bookId }) => bookId === destination.bookId);
  // Worked out once, before anything changes, so the question and the closing message name the
  // same place. After run the old placement could no longer be looked up in the stored recipe.
  const leftLabel = left && describeRecipeBookPlace(left, readRecipeBookStructure());
  return {
    title: "Add recipe to book?",
    question: leftLabel
      ? `Add ${title} to ${label}? It leaves ${leftLabel}. Its places in other recipe books will be kept.`
      : `Add ${title} to ${label}? Its existing recipe-book placements will be kept.`,
    confirmLabel: "Add to book",
    confirmingLabel: "Updating recipe book",
    async run() {
      // The mode is copy even when a place in this book is left, because move would also replace
      // the placements in other books.
      const filed = await withStoredData(() => fileRecipes([id], destination, "copy"));
      // A missing result means the destination is gone, an empty list that the recipe was not
      // filed. Both are thrown, since a returned sentence would count as success.
      if (!filed) throw new Error(`${label} is no longer there. Choose another recipe book.`);
      if (filed.length === 0) throw new Error(RECIPE_GONE);
      return leftLabel
        ? `${title} was added to ${label} and left ${leftLabel}.`
        : `${title} was added to ${label}. Its other recipe-book placements were kept.`;
    },
    failure: "The recipe could not be added to that recipe book. Nothing was changed.",
  };
}

export function removeFromBook({ id, title }: SavedRecipe, destination: RecipeBookDestination): PlaceChange {
  const { label } = destination;
  return {
    title: "Remove recipe from book?",
    question: `Remove ${title} from ${label}? The recipe and its other recipe-book placements will be kept.`,
    confirmLabel: "Remove from book",
    confirmingLabel: "Updating recipe book",
    isDestructive: true,
    async run() {
      const taken = await withStoredData(() => takeStoredRecipeFromPlace(id, destination));
      if (!taken) throw new Error(RECIPE_GONE);
      const done = `${title} was removed from ${label}.`;
      // Taken from the recipe as it stands after the removal. Only the imported case uses it, and
      // that case relies on a placement being there.
      const [place] = getRecipeBookPlacements(taken.recipe);
      switch (taken.status) {
        case "removed":
          return `${done} The recipe and its other recipe-book placements were kept.`;
        case "imported":
          return `${done} The recipe remains saved in ${describeRecipeBookPlace(place!, readRecipeBookStructure())}.`;
        // The recipe was found but had already left this place, so there was nothing to take out.
        case "placement-not-found":
          throw new Error(`${title} is no longer in ${label}.`);
        case "last-placement-retained":
          throw new Error(
            "A saved recipe must remain in at least one recipe book. Move or copy it to another book before removing it from Imported Recipes.",
          );
      }
    },
    failure: "The recipe could not be removed from that recipe book. Nothing was changed.",
  };
}

/**
 * The destination serves only the check inside run. What is deleted is the recipe itself, with its
 * place in whichever book.
 */
export function deleteForGood({ id, title }: SavedRecipe, destination: RecipeBookDestination): PlaceChange {
  return {
    title: "Permanently delete recipe?",
    question: `Permanently delete ${title} from Provendi and all recipe books? This is its only recipe-book placement and this cannot be undone.`,
    confirmLabel: "Delete from Provendi",
    confirmingLabel: "Deleting recipe",
    isDestructive: true,
    async run() {
      // Repeats the check at the moment of deleting, on the recipe handed in by
      // deleteSavedRecipes. A recipe that has gained a second placement since the question is kept
      // and ends in the changed case.
      const mayDelete = (recipe: SavedRecipe) => isOnlyImported(recipe, destination);
      // One id is asked for, so its result is read straight from the map, and the lookup relies on
      // it being there.
      const result = (await deleteSavedRecipes([id], { mayDelete })).get(id)!;
      switch (result.status) {
        case "deleted":
          return `${title} was permanently deleted from Provendi and all recipe books.`;
        case "used-by-occasion":
          throw new Error(
            `${title} is used in ${result.occasionNames.join(", ")} and was kept. Remove it from those Occasions or Meal Plans before deleting it.`,
          );
        case "used-by-unreadable-plan":
          throw new Error(NEEDED_BY_UNREADABLE_PLAN);
        case "changed":
          throw new Error(`${title} stands in another recipe book by now, so it was not deleted.`);
        case "missing":
          throw new Error(`${title} could not be found and was not changed.`);
      }
    },
    failure: "The recipe could not be deleted. Nothing was changed.",
  };
}

/** Out of Imported Recipes no recipe can fall any further. One that stands there alone can only be deleted. */
export function isOnlyImported(recipe: SavedRecipe, destination: RecipeBookDestination): boolean {
  // Counting alone is not enough, as the single placement could be in another book. Only together
  // with the match at the destination does it show that the recipe stands nowhere else.
  const isThereOnly = getRecipeBookPlacements(recipe).length === 1 && isRecipeAtDestination(recipe, destination);
  return destination.bookId === IMPORTED_RECIPES_BOOK_ID && isThereOnly;
}
