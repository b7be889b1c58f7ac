import { SecondaryButton } from "../../shell/ui";
import type { RecipeOfText } from "../text/severalRecipes";

type WhichRecipeProps = {
  recipes: readonly RecipeOfText[];
  disabled?: boolean;
  /** The empty title is for all of them, as one recipe. */
  onChoose: (title: string) => void;
};

/** Asks which of the recipes in one text is meant. */
export function WhichRecipe({ recipes, disabled = false, onChoose }: WhichRecipeProps) {
  const choices = [...recipes.map(({ title }) => [title, title] as const), ["", "They belong together"] as const];
  return (
    <div className="pv-stack">
      <p>There is more than one recipe in this text. Which one do you want?</p>
      <div className="pv-cluster">
        {choices.map(([title, label]) => (
          <SecondaryButton key={title} disabled={disabled} onClick={() => onChoose(title)}>
            {label}
          </SecondaryButton>
        ))}
      </div>
    </div>
  );
}
