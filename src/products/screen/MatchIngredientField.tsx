import { type SyntheticEvent, useMemo, useRef, useState } from "react";
import {
  type CatalogueIngredientSuggestion,
  searchCatalogueIngredients,
} from "../../catalogue/identity/catalogueSuggestions";
import {
  findConnectedMilIngredientById,
  findConnectedMilIngredientByNameOrAlias,
} from "../../catalogue/identity/lookup";
import { viewPantryItem } from "../../pantry/itemViews";
import { findOwnFoodNamed, searchOwnFoods, suggestOwnFoods } from "../../pantry/ownFoods";
import type { PantryItem } from "../../pantry/pantryRecords";
import { readPantryState } from "../../pantry/pantryState";
import { SearchField, SecondaryButton } from "../../shell/ui";
import { suggestFoodsOfProduct } from "../foodSuggestions";

type MatchIngredientFieldProps = {
  /** What the package is called: the nearest foods are offered at once. */
  productName: string;
  ingredientId: string | undefined;
  /** The household's own ingredients are offered as well. */
  takesOwn?: boolean;
  disabled?: boolean;
  /** Nothing is given while what is typed is no food of the catalogue. */
  onSelect: (ingredientId: string | undefined) => void;
};

const nameOf = (ingredientId = "") =>
  findConnectedMilIngredientById(ingredientId)?.ingredientName ??
  viewPantryItem(readPantryState().value, ingredientId)?.name ??
  "";

const toSuggestion = ({ id, name, category, subCategory }: PantryItem): CatalogueIngredientSuggestion => ({
  ingredientId: id,
  ingredientName: name,
  category,
  subcategory: subCategory,
});

/**
 * The ingredient that a package holds. Typing only searches, since "pork" is on the way to "pork sausage": a food
 * is taken by pressing it, or by its whole name once the field is left.
 */
export function MatchIngredientField({
  productName,
  ingredientId,
  takesOwn = false,
  disabled,
  onSelect,
}: MatchIngredientFieldProps) {
  const [shown, setShown] = useState({ ingredientId, text: nameOf(ingredientId) });
  // A photo of the package may have told it meanwhile.
  if (shown.ingredientId !== ingredientId) setShown({ ingredientId, text: nameOf(ingredientId) });
  const query = shown.text;
  const found = useMemo(() => {
    const own = takesOwn ? searchOwnFoods(query).map(toSuggestion) : [];
    return [...own, ...searchCatalogueIngredients(query)];
  }, [query, takesOwn]);
  const picks = useMemo(() => {
    const own = takesOwn ? suggestOwnFoods(productName).slice(0, 2).map(toSuggestion) : [];
    return [...own, ...suggestFoodsOfProduct(productName, 4 - own.length)];
  }, [productName, takesOwn]);
  /** What was typed and not settled yet. */
  const typed = useRef("");
  /** Some browsers take the focus from the field before the press on a suggestion arrives, and don't say where to. */
  const isPressed = useRef(false);

  const select = (id: string | undefined, text: string) => {
    typed.current = "";
    setShown({ ingredientId: id, text });
    onSelect(id);
  };
  const type = (text: string) => {
    // What was chosen before is no longer what stands there.
    select(undefined, text);
    typed.current = text;
    isPressed.current = false;
  };
  const settle = () => {
    const own = takesOwn && findOwnFoodNamed(typed.current);
    const food = own ? toSuggestion(own) : findConnectedMilIngredientByNameOrAlias(typed.current);
    if (food) select(food.ingredientId, food.ingredientName);
  };
  /** A press that chose nothing may have taken the focus all the same. */
  const release = ({ currentTarget }: SyntheticEvent) => {
    isPressed.current = false;
    if (!currentTarget.contains(document.activeElement)) settle();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears when the focus leaves the controls inside it
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys leave the field by moving the focus
    <div
      className="pv-stack"
      onPointerDown={() => {
        isPressed.current = true;
      }}
      onPointerCancel={release}
      onClick={release}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!isPressed.current && !currentTarget.contains(relatedTarget)) settle();
      }}
    >
      <div className="pv-field">
        <span aria-hidden="true">Match ingredient</span>
        <small role="status">
          {ingredientId
            ? "Check the ingredient match before stocking."
            : query.trim() && found.length === 0
              ? "No match found in All ingredients. Try another ingredient name."
              : "Choose a match or search All ingredients."}
        </small>
        <SearchField
          aria-label="Match ingredient"
          placeholder="Type an ingredient name…"
          disabled={disabled}
          value={query}
          onChange={type}
          onKeyDown={({ key, nativeEvent }) => key === "Enter" && !nativeEvent.isComposing && settle()}
          showAllSuggestions
          suggestions={found.map((one) => ({
            id: one.ingredientId,
            label: one.ingredientName,
            detail: `${one.category} / ${one.subcategory}`,
          }))}
          onSuggestionSelect={({ id, label }) => select(id, label)}
        />
      </div>
      {picks.some((pick) => pick.ingredientId !== ingredientId) && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form
        <div className="pv-cluster" role="group" aria-label="Suggested ingredient matches">
          {picks
            .filter((pick) => pick.ingredientId !== ingredientId)
            .map((pick) => (
              <SecondaryButton
                key={pick.ingredientId}
                className="pv-compact"
                disabled={disabled}
                onClick={() => select(pick.ingredientId, pick.ingredientName)}
              >
                Use {pick.ingredientName}
              </SecondaryButton>
            ))}
        </div>
      )}
    </div>
  );
}
