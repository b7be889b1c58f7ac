import "../../shell/ui/styles/kit.css";
import { expect, test } from "vitest";
import { MASTER_RECIPE_BOOK_ID } from "../../storage/keys";
import { findLayoutFaults, showAt } from "../../testing/layout";
import { render } from "../../testing/render";
import { createBlankManualRecipe } from "../blankRecipe";
import { recipeCard, recipeOf } from "../testing";
import { RecipeEditorDialog } from "./editor/RecipeEditorDialog";
import { Recipes } from "./testing";
import { UniversalRecipeView } from "./view/UniversalRecipeView";

const doNothing = () => {};
const save = async () => ({ message: "Recipe saved." });

const LONG = "Ouma Magdalena van der Westhuizen's extraordinarily long-winded Sunday potjiekos";
const potjie = recipeOf(
  ["1.5 kg lamb knuckles, trimmed of nearly all their fat", "2 cups of ouma's secret", "salt to taste"],
  { title: LONG, instructions: ["Stir."], sourceUrl: "https://potjie.example/", timing: { cookMinutes: 250 } },
);

const inMasterBook = { recipeBookPlacements: [{ bookId: MASTER_RECIPE_BOOK_ID }] };
const cards = [recipeCard({ ...potjie, ...inMasterBook }), recipeCard({ ...inMasterBook, id: "soup", title: "Soup" })];

test.each([
  { layout: "phone", width: 360, text: 100 },
  { layout: "phone", width: 360, text: 200 },
  { layout: "tablet", width: 820, text: 100 },
  { layout: "tablet", width: 600, text: 200 },
  { layout: "desktop", width: 1280, text: 100 },
])(
  "$layout in $width px with text of $text %: recipes, their view and their editor fit",
  async ({ layout, width, text }) => {
    await showAt({ width, text });
    const screens = {
      view: (
        <UniversalRecipeView
          open
          recipe={potjie}
          pantryItems={[]}
          pantryProfiles={[]}
          activeServings={4}
          unitSystem="metric"
          canGoPrevious={false}
          canGoNext
          onBack={doNothing}
          onPrevious={doNothing}
          onNext={doNothing}
          onSaveRecipe={save}
          onDelete={async () => ""}
          onAddMissingToShopping={async () => ""}
        />
      ),
      editor: <RecipeEditorDialog open recipe={potjie} onSave={save} onClose={doNothing} />,
      cards: <Recipes frameworkRecipes={cards} />,
      rows: <Recipes frameworkRecipes={cards} viewMode="list" />,
      "no recipes": <Recipes frameworkRecipes={[]} />,
      "new recipe": (
        <RecipeEditorDialog open mode="create" recipe={createBlankManualRecipe()} onSave={save} onClose={doNothing} />
      ),
    };
    for (const [name, screen] of Object.entries(screens)) {
      const { unmount } = render(
        <main className="pv-page" data-theme="high-contrast" data-device-layout={layout}>
          <div className="pv-mobile-surface">{screen}</div>
        </main>,
      );
      await Promise.all(document.getAnimations().map(({ finished }) => finished));
      expect(findLayoutFaults(), name).toEqual([]);
      unmount();
    }
  },
);
