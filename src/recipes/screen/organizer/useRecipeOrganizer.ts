import { useCallback, useMemo } from "react";
import { readRecipeOccasions } from "../../../plans/recipeOccasions";
import { type Say, usePlaceChanges } from "../../../shell/ui";
import {
  getRecipeOrganizerMode,
  isRecipeAtDestination,
  listRecipeBookDestinations,
  type RecipeBookDestination,
  type RecipeOrganizerMode,
  toDestinationKey,
} from "../../books/destinations";
import type { SavedRecipe } from "../../recipeRecords";
import { findDeletionObstacle } from "../deleteRecipe";
import type { OrganizerSelection } from "../recipesScreenProps";
import type { RecipeListView } from "../useRecipeList";
import { addToBook, deleteForGood, isOnlyImported, RECIPE_GONE, removeFromBook } from "./recipePlaceChanges";

const CHANGES = new Map([
  ["add", addToBook],
  ["remove", removeFromBook],
  ["delete", deleteForGood],
]);

export type RecipeOrganizer = ReturnType<typeof useRecipeOrganizer>;

/** The book or chapter that recipes are put into, and how they get there and out again. */
export function useRecipeOrganizer(
  list: RecipeListView,
  recipes: readonly SavedRecipe[],
  selection: OrganizerSelection,
  say: Say,
) {
  const { structure, viewedBook, chapter } = list;
  const [isOpen, setOpen] = selection.isOpen;
  const [chosenKey, chooseKey] = selection.destinationKey;
  const destinations = useMemo(() => listRecipeBookDestinations(structure), [structure]);
  const destination = isOpen ? destinations.find(({ key }) => key === chosenKey) : undefined;
  const isViewed = destination?.key === toDestinationKey(viewedBook?.id ?? "", chapter?.id);
  const changes = usePlaceChanges(say);

  const modeOf = useCallback(
    (recipe: SavedRecipe): RecipeOrganizerMode => {
      if (!destination) return "choose-destination";
      const isThere = isRecipeAtDestination(recipe, destination);
      return getRecipeOrganizerMode(true, isViewed, isThere, isOnlyImported(recipe, destination));
    },
    [destination, isViewed],
  );

  /** The list stays where it is, also where the change empties its book. */
  const describeChange = (describe: typeof addToBook, recipe: SavedRecipe, place: RecipeBookDestination) => {
    const change = describe(recipe, place);
    const run = () => {
      list.stay();
      return change.run();
    };
    return { ...change, run };
  };

  return {
    isOpen,
    setOpen,
    destinations,
    destination,
    /** The destination is what the list shows, and recipes can be taken out of it. */
    isViewed,
    choose(key: string) {
      chooseKey(key);
      const bookId = destinations.find((candidate) => candidate.key === key)?.bookId;
      if (bookId) list.loadBook(bookId);
    },
    /** Opens with a book as the place that recipes go to, or with its first chapter. */
    aim(bookId: string) {
      setOpen(true);
      chooseKey(destinations.find((candidate) => candidate.bookId === bookId)?.key ?? "");
    },
    modeOf,
    /** For the shortcut of a recipe: asks before it does anything. */
    ask(recipe: SavedRecipe) {
      const describe = CHANGES.get(modeOf(recipe));
      const obstacle = describe === deleteForGood && findDeletionObstacle(recipe.id, readRecipeOccasions());
      if (obstacle) say(obstacle, "danger");
      else if (destination && describe) changes.ask(describeChange(describe, recipe, destination));
    },
    /** For a recipe that was dropped on the destination. */
    add(id: string) {
      const recipe = recipes.find((candidate) => candidate.id === id);
      if (!recipe) return say(RECIPE_GONE, "danger");
      if (!destination) return;
      if (isRecipeAtDestination(recipe, destination)) return say(`${recipe.title} is already in ${destination.label}.`);
      changes.make(describeChange(addToBook, recipe, destination));
    },
    changes,
  };
}
