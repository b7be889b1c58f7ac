import { useCallback, useMemo, useState } from "react";
import { messageOf } from "../../../base/errors";
import type { Held } from "../../../shell/kept";
import { useSaving } from "../../../shell/ui";
import {
  getRecipeOrganizerMode,
  isRecipeAtDestination,
  listRecipeBookDestinations,
  type RecipeOrganizerMode,
  toDestinationKey,
} from "../../books/destinations";
import type { SavedRecipe } from "../../recipeRecords";
import type { RecipeListView } from "../useRecipeList";
import { isOnlyImported, ORGANIZER_ACTIONS, type OrganizerRequest, RECIPE_GONE } from "./organizerActions";

export type Say = (text: string, tone?: "success" | "danger") => void;

/** What the page keeps of the organiser: whether it is open, and the key of the place that recipes go to. */
export interface OrganizerSelection {
  readonly isOpen: Held<boolean>;
  readonly destinationKey: Held<string>;
}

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
  const [request, setRequest] = useState<OrganizerRequest>();
  const [isSaving, save] = useSaving();

  const modeOf = useCallback(
    (recipe: SavedRecipe): RecipeOrganizerMode => {
      if (!destination) return "choose-destination";
      const isThere = isRecipeAtDestination(recipe, destination);
      return getRecipeOrganizerMode(true, isViewed, isThere, isOnlyImported(recipe, destination));
    },
    [destination, isViewed],
  );

  const run = (asked: OrganizerRequest) => {
    const { run: work, failure } = ORGANIZER_ACTIONS[asked.action];
    list.stay();
    return save(
      async () => {
        const [message, isDone] = await work(asked);
        say(message, isDone ? "success" : "danger");
        setRequest(undefined);
      },
      (error) => {
        say(messageOf(error, failure), "danger");
        setRequest(undefined);
      },
    );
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
    modeOf,
    /** For the shortcut of a recipe: asks before it does anything. */
    ask(recipe: SavedRecipe) {
      const action = modeOf(recipe);
      if (destination && action in ORGANIZER_ACTIONS) {
        setRequest({ action: action as OrganizerRequest["action"], recipe, destination });
      }
    },
    /** For a recipe that was dropped on the destination. */
    add(id: string) {
      const recipe = recipes.find((candidate) => candidate.id === id);
      if (!recipe) return say(RECIPE_GONE, "danger");
      if (!destination) return;
      if (isRecipeAtDestination(recipe, destination)) return say(`${recipe.title} is already in ${destination.label}.`);
      run({ action: "add", recipe, destination });
    },
    /** What is asked now. */
    request,
    isSaving,
    confirm: () => request && run(request),
    cancel: () => setRequest(undefined),
  };
}
