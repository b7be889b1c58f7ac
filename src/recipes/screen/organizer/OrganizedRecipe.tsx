import type { ReactNode } from "react";
import { CardShortcut, useDragged } from "../../../shell/ui";
import type { FrameworkRecipe } from "../../recipeCards";
import { RECIPE_DRAG_DATA_TYPE } from "./RecipeDestination";
import type { RecipeOrganizer } from "./useRecipeOrganizer";

/** What the cards need to know of the place that recipes go to. */
export type RecipeShortcuts = Pick<RecipeOrganizer, "modeOf" | "ask"> & {
  readonly destination: { readonly label: string } | undefined;
};

type OrganizedRecipeProps = {
  as: "div" | "li";
  className: string;
  title?: string | undefined;
  recipe: FrameworkRecipe;
  organizer: RecipeShortcuts;
  children: ReactNode;
};

/** A card or row with its shortcut to the destination, to which it can also be dragged. */
export function OrganizedRecipe({ as: Frame, recipe, organizer, children, ...frame }: OrganizedRecipeProps) {
  const mode = organizer.modeOf(recipe.source);
  const dragged = useDragged(RECIPE_DRAG_DATA_TYPE, mode === "add" ? recipe.id : undefined);
  return (
    <Frame {...frame} {...dragged}>
      {children}
      <CardShortcut
        mode={mode}
        name={recipe.title}
        destination={organizer.destination?.label ?? ""}
        onClick={() => organizer.ask(recipe.source)}
      />
    </Frame>
  );
}
