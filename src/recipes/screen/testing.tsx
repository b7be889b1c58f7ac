/*
 * Renders the Recipes screen with a complete set of quiet props, so a test names just the recipes
 * and what it wants to differ. Most callbacks do nothing, while the view and organizer selections
 * are real React state, so choosing a book or chapter takes effect.
 */
import { useState } from "react";
import { DEFAULT_SETTINGS } from "../../settings/settings";
import type { ListLayout } from "../../shell/ui";
import { MASTER_RECIPE_BOOK_ID } from "../../storage/keys";
import RecipesScreen from "./RecipesScreen";
import type { RecipesScreenProps } from "./recipesScreenProps";

/**
 * Only the framework recipes are required, since the plain recipes are taken from their sources.
 */
type RecipesProps = Partial<RecipesScreenProps> & Pick<RecipesScreenProps, "frameworkRecipes">;

/** The screen on cards alone, as a device without any choices of its own shows it. */
export function Recipes(props: RecipesProps) {
  // The given props are spread last and replace the defaults, even where one is given as
  // undefined. A test that passes its own recipes can thus let them differ from the framework
  // recipes. The useState calls among the props run on each render, also when the caller replaces
  // those selections, and must stay unconditional to keep the order of hooks. Arrays and callbacks
  // written here are new on each render, so a test that relies on a stable identity has to pass
  // its own.
  return (
    <RecipesScreen
      recipes={props.frameworkRecipes.map(({ source }) => source)}
      recipesReady
      recipesUnreadable={false}
      recipeAvailabilityLoading={false}
      recipeAvailabilityProgress={{ done: 0, total: 0, phase: "idle" }}
      pantryItems={[]}
      pantryProfiles={[]}
      loadedRecipeBookIds={[MASTER_RECIPE_BOOK_ID]}
      onLoadedRecipeBookIdsChange={async () => {}}
      viewSelection={{
        book: useState<string | null>(null),
        chapter: useState<string | null>(null),
        layout: useState<ListLayout | null>(null),
      }}
      organizerSelection={{ isOpen: useState(false), destinationKey: useState("") }}
      stockedIngredients={[]}
      excludedIngredientIds={[]}
      onExcludedIngredientIdsChange={async () => {}}
      recipesTabSelection={null}
      onAvailabilityContextRecipeIdsChange={() => {}}
      initialAvailabilityFilter="all"
      initialCaptureAction={null}
      onInitialCaptureActionHandled={() => {}}
      onInitialCaptureCancelled={() => {}}
      initialWorkspace={null}
      onInitialWorkspaceShown={() => {}}
      arrivedRecipe={null}
      onArrivedRecipeShown={() => {}}
      unfinishedRecipe={null}
      onUnfinishedRecipeOpened={() => {}}
      viewMode="default"
      sortMode="alphabetical"
      showReadinessStatus
      showSearch
      showAddRecipe
      showExclude
      showNeedsReview
      cardDisplay={DEFAULT_SETTINGS.recipeCardDisplay}
      sessionServings={4}
      cookSessions={[]}
      unitSystem="metric"
      onActiveRecipeChange={() => {}}
      onSaveRecipe={async () => ({ message: "" })}
      onDeleteRecipe={async () => ({ status: "deleted" })}
      {...props}
    />
  );
}
