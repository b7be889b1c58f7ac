/*
 * Holds the three changes a card's shortcut can ask for: adding a recipe to a destination, taking
 * it out, and deleting it for good. ORGANIZER_ACTIONS joins each change to the wording of its
 * question, and an OrganizerRequest names one of them with its recipe and destination. Each run
 * reports a refusal as a sentence with false, so that it can be told from a change that was made.
 * Errors thrown by the storage calls pass on to the caller, and each action has a failure text to
 * go with them.
 */
import { withStoredData } from "../../../storage/withStoredData";
import { IMPORTED_RECIPES_BOOK_ID } from "../../books/builtInRecipeBooks";
import { describeRecipeBookPlace, isRecipeAtDestination, type RecipeBookDestination } from "../../books/destinations";
import { readRecipeBookStructure } from "../../books/recipeBookStructure";
import { getRecipeBookPlacements } from "../../recipeBooks";
import { fileRecipes, takeStoredRecipeFromPlace } from "../../recipeFiling";
import type { SavedRecipe } from "../../recipeRecords";
import { deleteSavedRecipes } from "../../vault/deleteRecipe";

/** One change of where a recipe stands, as it was asked for. It does that and nothing else, whatever changed meanwhile. */
export interface OrganizerRequest {
  /**
   * Taken from the keys of the table, so an action added there can be requested at once and an
   * unknown one does not compile.
   */
  readonly action: keyof typeof ORGANIZER_ACTIONS;
  /**
   * The recipe as it was when the question came up. The runs take only its id and title from it
   * and leave its placements aside, as these may have changed since.
   */
  readonly recipe: SavedRecipe;
  readonly destination: RecipeBookDestination;
}

/** The sentence for the user, and whether the change was made. */
type Outcome = readonly [message: string, isDone: boolean];

export const RECIPE_GONE = "That recipe could not be found. Refresh the page and try again.";

/**
 * Files in copy mode, which adds a placement, where move would replace the present ones. Nothing
 * comes back when the destination is gone, and an empty list when the recipe could not be filed;
 * both count as not done.
 */
async function add({ recipe: { id, title }, destination }: OrganizerRequest): Promise<Outcome> {
  const filed = await withStoredData(() => fileRecipes([id], destination, "copy"));
  if (!filed) return [`${destination.label} is no longer there. Choose another recipe book.`, false];
  if (filed.length === 0) return [RECIPE_GONE, false];
  return [`${title} was added to ${destination.label}. Its other recipe-book placements were kept.`, true];
}

async function remove({ recipe: { id, title }, destination }: OrganizerRequest): Promise<Outcome> {
  const taken = await withStoredData(() => takeStoredRecipeFromPlace(id, destination));
  if (!taken) return [RECIPE_GONE, false];
  const done = `${title} was removed from ${destination.label}.`;
  // Read from the recipe that comes back, since the one in the request still has its old
  // placements.
  const [place] = getRecipeBookPlacements(taken.recipe);
  switch (taken.status) {
    case "removed":
      return [`${done} The recipe and its other recipe-book placements were kept.`, true];
    // The message names the first placement as the place where the recipe is now saved, so this
    // status relies on there being at least one.
    case "imported":
      return [
        `${done} The recipe remains saved in ${describeRecipeBookPlace(place!, readRecipeBookStructure())}.`,
        true,
      ];
    case "placement-not-found":
      return [`${title} is no longer in ${destination.label}.`, false];
    case "last-placement-retained":
      return [
        "A saved recipe must remain in at least one recipe book. Move or copy it to another book before removing it from Imported Recipes.",
        false,
      ];
  }
}

async function deleteForGood({ recipe: { id, title }, destination }: OrganizerRequest): Promise<Outcome> {
  // Judges the recipe that deleteSavedRecipes hands in and not the one in the request. If it was
  // filed in a second book while the question was open, this is false and the result is the
  // changed status.
  const mayDelete = (recipe: SavedRecipe) => isOnlyImported(recipe, destination);
  const result = (await deleteSavedRecipes([id], { mayDelete })).get(id)!;
  switch (result.status) {
    case "deleted":
      return [`${title} was permanently deleted from Provendi and all recipe books.`, true];
    case "used-by-occasion":
      return [
        `${title} is used in ${result.occasionNames.join(", ")} and was kept. Remove it from those Occasions or Meal Plans before deleting it.`,
        false,
      ];
    case "changed":
      return [`${title} stands in another recipe book by now, so it was not deleted.`, false];
    case "missing":
      return [`${title} could not be found and was not changed.`, false];
  }
}

/** Out of Imported Recipes no recipe can fall any further. One that stands there alone can only be deleted. */
export function isOnlyImported(recipe: SavedRecipe, destination: RecipeBookDestination): boolean {
  // Needs exactly one placement, and that one at the destination. A recipe in both Imported
  // Recipes and Sunday has two, so it can still be taken out of either and need not be deleted.
  const isThereOnly = getRecipeBookPlacements(recipe).length === 1 && isRecipeAtDestination(recipe, destination);
  return destination.bookId === IMPORTED_RECIPES_BOOK_ID && isThereOnly;
}

/** What the user is asked first, and how each action is run. */
export const ORGANIZER_ACTIONS = {
  add: {
    run: add,
    title: "Add recipe to book?",
    ask: (title: string, label: string) =>
      `Add ${title} to ${label}? Its existing recipe-book placements will be kept.`,
    confirmLabel: "Add to book",
    confirmingLabel: "Updating recipe book",
    failure: "The recipe could not be added to that recipe book. Nothing was changed.",
  },
  remove: {
    run: remove,
    title: "Remove recipe from book?",
    ask: (title: string, label: string) =>
      `Remove ${title} from ${label}? The recipe and its other recipe-book placements will be kept.`,
    confirmLabel: "Remove from book",
    confirmingLabel: "Updating recipe book",
    failure: "The recipe could not be removed from that recipe book. Nothing was changed.",
  },
  delete: {
    run: deleteForGood,
    title: "Permanently delete recipe?",
    // Takes the title alone. OrganizerQuestion passes the label too, but it is ignored here, as
    // the recipe leaves all books and not just the destination.
    ask: (title: string) =>
      `Permanently delete ${title} from Provendi and all recipe books? This is its only recipe-book placement and this cannot be undone.`,
    confirmLabel: "Delete from Provendi",
    confirmingLabel: "Deleting recipe",
    failure: "The recipe could not be deleted. Nothing was changed.",
  },
};
