import { countOf } from "../../base/text";
import { SearchField, type SearchSuggestion } from "../../shell/ui";
import type { ShoppingPresentationGroup } from "../presentation";

type ShoppingSearchProps = {
  text: string;
  /** What the list shows for this text. */
  found: readonly ShoppingPresentationGroup[];
  onChange: (text: string) => void;
  onMessage: (text: string) => void;
};

/** Narrows the list with every letter. */
export function ShoppingSearch({ text, found, onChange, onMessage }: ShoppingSearchProps) {
  return (
    <SearchField
      placeholder="Search shopping"
      value={text}
      onChange={onChange}
      found={countOf(
        found.reduce((count, { items }) => count + items.length, 0),
        "item",
      )}
      showAllSuggestions
      suggestions={text.trim() ? suggestShoppingItems(found) : []}
      onSuggestionSelect={({ label }) => {
        onChange(label);
        onMessage(`Showing ${label}.`);
      }}
    />
  );
}

function suggestShoppingItems(found: readonly ShoppingPresentationGroup[]): SearchSuggestion[] {
  return found.flatMap(({ category, items }) =>
    items.map(({ id, name }) => ({
      id: `shopping:${id}:${category}`,
      label: name,
      detail: category || "Shopping List",
    })),
  );
}
