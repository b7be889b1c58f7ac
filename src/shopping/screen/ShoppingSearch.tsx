import { useState } from "react";
import { SearchField } from "../../shell/ui";
import type { ShoppingPresentationGroup } from "../presentation";
import { suggestShoppingItems } from "../search";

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
