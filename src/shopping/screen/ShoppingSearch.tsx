import { useState } from "react";
import { SearchField, type SearchSuggestion } from "../../shell/ui";
import type { ShoppingPresentationGroup } from "../presentation";

type ShoppingSearchProps = {
  text: string;
  /** What the list shows for this text. */
  found: readonly ShoppingPresentationGroup[];
  onChange: (text: string) => void;
  onMessage: (text: string) => void;
};

/** Narrows the list with every letter. Its suggestions lie over the list, so the Enter key puts them and itself away. */
export function ShoppingSearch({ text, found, onChange, onMessage }: ShoppingSearchProps) {
  const [suggesting, setSuggesting] = useState(false);
  return (
    <SearchField
      placeholder="Search shopping"
      enterKeyHint="search"
      value={text}
      onChange={onChange}
      showAllSuggestions
      suggestions={text.trim() ? suggestShoppingItems(found) : []}
      suggestionsOpen={suggesting}
      onSuggestionsOpenChange={setSuggesting}
      onSuggestionSelect={({ label }) => {
        onChange(label);
        onMessage(`Showing ${label}.`);
      }}
      onKeyDown={(event) => {
        if (event.key !== "Enter") return;
        event.currentTarget.blur();
        setSuggesting(false);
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
