import { Eye } from "lucide-react";
import type { RecipeBook } from "../../recipes/recipeRecords";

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
      {books.map(({ id, name }) => {
        const isViewed = id === viewedId;
        return (
          <span key={id} className="pv-loaded-tab">
            <button
              ref={isViewed ? bringIntoView : undefined}
              type="button"
              aria-pressed={isViewed}
              aria-label={`${name}: ${isViewed ? "Viewing" : "Loaded"}. Click to view this recipe book.`}
              onClick={() => onView(id)}
            >
              {isViewed && <Eye />}
              {name}
            </button>
          </span>
        );
      })}
    </div>
  );
}

function bringIntoView(tab: HTMLElement | null): void {
  tab?.scrollIntoView({ block: "nearest", inline: "nearest" });
}
