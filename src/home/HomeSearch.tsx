import { useEffect, useMemo, useState } from "react";
import type { PantryItem } from "../pantry/pantryRecords";
import type { FrameworkRecipe } from "../recipes/recipeCards";
import { fetchCode, getCode } from "../shell/code";
import { SearchBox } from "../shell/ui";

type HomeSearchProps = {
  value: string;
  onChange: (text: string) => void;
  recipes: readonly FrameworkRecipe[];
  pantryItems: readonly PantryItem[];
  onOpenRecipe: (id: string) => void;
  onOpenIngredient: (name: string, id: string) => void;
};

/** Narrows Home to the recipes that match, and leads to any recipe or ingredient. */
export function HomeSearch({ value, onChange, recipes, pantryItems, onOpenRecipe, onOpenIngredient }: HomeSearchProps) {
  const suggest = useSuggestionRules(value.trim() !== "");
  const suggestions = useMemo(
    () => suggest?.(recipes, pantryItems, value) ?? [],
    [suggest, recipes, pantryItems, value],
  );
  return (
    <SearchBox
      value={value}
      onChange={onChange}
      placeholder="Search recipes, ingredients, categories..."
      suggestions={suggestions}
      showAllSuggestions
      staysOpen
      onSuggestionSelect={({ id, label }) => {
        const { recipeId, ingredientId } = suggestions.find((suggestion) => suggestion.id === id) ?? {};
        // Whichever way leads back here, the search is over.
        onChange("");
        if (recipeId) onOpenRecipe(recipeId);
        if (ingredientId) onOpenIngredient(label, ingredientId);
      }}
    />
  );
}

const loadRules = () => import("./searchSuggestions");

/** They read the catalogue, which Home doesn't wait for: they come with the first search. */
function useSuggestionRules(isSearching: boolean) {
  const [, setFetched] = useState(false);
  useEffect(() => {
    if (isSearching && !getCode(loadRules)) fetchCode(loadRules).then(() => setFetched(true), reportError);
  }, [isSearching]);
  return getCode(loadRules);
}
