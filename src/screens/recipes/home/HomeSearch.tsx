import { useMemo } from "react";
import type { PantryItem } from "../../../pantry/pantryRecords";
import type { FrameworkRecipe } from "../../../recipes/recipeCards";
import { SearchBox } from "../../../shell/ui";
import buildDashboardSearchSuggestions from "./searchSuggestions";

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
  const suggestions = useMemo(
    () => buildDashboardSearchSuggestions(recipes, pantryItems, value),
    [recipes, pantryItems, value],
  );
  return (
    <SearchBox
      value={value}
      onChange={onChange}
      placeholder="Search recipes, ingredients, categories..."
      suggestions={suggestions}
      showAllSuggestions
      onSuggestionSelect={({ id, label }) => {
        onChange(label);
        const { recipeId, ingredientId } = suggestions.find((suggestion) => suggestion.id === id) ?? {};
        if (recipeId) onOpenRecipe(recipeId);
        if (ingredientId) onOpenIngredient(label, ingredientId);
      }}
    />
  );
}
