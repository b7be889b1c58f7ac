import { LoadedTab } from "../../shell/ui";
import type { RecipeBook } from "../recipeRecords";

type RecipeBookTabsProps = {
  books: readonly RecipeBook[];
  viewedId: string | undefined;
  onView: (id: string) => void;
};

/** The loaded recipe books beside the screen's title. */
export function RecipeBookTabs({ books, viewedId, onView }: RecipeBookTabsProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways
    <div className="pv-loaded-tab-track" role="group" aria-label="Loaded recipe books">
      {books.map(({ id, name }) => (
        <LoadedTab
          key={id}
          name={name}
          isViewed={id === viewedId}
          hint="Click to view this recipe book."
          onView={() => onView(id)}
        />
      ))}
    </div>
  );
}
