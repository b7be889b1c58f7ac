import { LoadedTab } from "../../shell/ui";
import { getRecipeQuickViewMode, type RecipeQuickViewMode } from "../books/destinations";
import { KEEP_ONE_BOOK } from "./library/RecipeBookLibrary";
import type { RecipeOrganizer } from "./organizer/useRecipeOrganizer";
import type { RecipeListView } from "./useRecipeList";

type RecipeBookTabsProps = {
  list: RecipeListView;
  organizer: RecipeOrganizer;
  viewedId: string | undefined;
  onView: (id: string) => void;
};

const STATES: Readonly<Record<RecipeQuickViewMode, string>> = {
  remove: "Viewing and remove mode",
  view: "Viewing",
  add: "Add destination",
  neutral: "Loaded",
};

/** The loaded recipe books beside the screen's title. */
export function RecipeBookTabs({ list, organizer, viewedId, onView }: RecipeBookTabsProps) {
  const { books, unloadBook } = list;
  const isOnlyOne = books.length === 1;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways
    <div className="pv-loaded-tab-track" role="group" aria-label="Loaded recipe books">
      {books.map(({ id, name }) => (
        <LoadedTab
          key={id}
          name={name}
          isViewed={id === viewedId}
          hint="Click to view this recipe book."
          state={STATES[getRecipeQuickViewMode(id, viewedId, organizer.destination?.bookId, organizer.isViewed)]}
          onView={() => onView(id)}
          unload={{
            label: `Unload recipe book ${name}`,
            title: isOnlyOne ? KEEP_ONE_BOOK : "Unload only. Recipes stay saved.",
            disabled: isOnlyOne,
            onUnload: () => unloadBook(id),
          }}
        />
      ))}
    </div>
  );
}
