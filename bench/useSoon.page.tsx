/*
 * Builds a large made-up kitchen and opens the screen of recipes to use soon with it, in the page
 * itself. One function counts frames until a recipe card appears. The other runs three whole
 * searches between performance marks, each with a kitchen of its own, so that no search meets
 * recipe objects that an earlier one has seen.
 */
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { normalizeSavedRecipe } from "../src/recipes/savedRecipe";
import { recipeOf } from "../src/recipes/testing";
import { MobileAppShell } from "../src/shell/ui";
import styles from "../src/shell/ui/styles/kit.css?inline";
import type { PackageDateReminder } from "../src/stock/packageDateReminders";
import { MASTER_RECIPE_BOOK_ID } from "../src/storage/keys";
import UseSoonRecipes from "../src/useSoon/screen/UseSoonRecipes";
import { nextFrame, nextPaint } from "./spans";

// What it costs to find the recipes for food that won't keep, none of which has been looked at before.

export async function countFramesToFirst(): Promise<number> {
  const close = open(makeKitchen());
  let frames = 0;
  // `open` draws synchronously, so a card that is there at once counts as 0 frames.
  while (!document.querySelector(".pv-recipe-card")) {
    await nextFrame();
    frames += 1;
  }
  close();
  return frames;
}

export async function findAll(): Promise<void> {
  for (let pass = 0; pass < 3; pass += 1) {
    const kitchen = makeKitchen();
    // Making the next kitchen is no part of a search, so it has a task of its own.
    await nextPaint();
    performance.mark("a search starts");
    const close = open(kitchen);
    // The search counts as over when no element with the role `status` is left. The last result
    // still gets its paint before the end is marked.
    while (document.querySelector("[role=status]")) await nextFrame();
    await nextPaint();
    performance.mark("a search ends");
    // Another paint lies between the mark and the closing, so taking the screen down stays outside
    // the marked span.
    await nextPaint();
    close();
  }
}

const TODAY = "2027-03-05";

type Kitchen = ReturnType<typeof makeKitchen>;

function makeKitchen() {
  document.head.replaceChildren(Object.assign(document.createElement("style"), { textContent: styles }));
  const items = Array.from(getCatalogueItems().values(), (item) => ({
    ...item,
    quantity: 500,
    availableInPantry: true,
  }));
  // Every 70th food gets a reminder for today: those at 0, 70, 140 and so on.
  const reminders = items
    .filter((_, at) => at % 70 === 0)
    .map(
      ({ id, name, unit }): PackageDateReminder => ({
        transactionId: id,
        ingredientId: id,
        ingredientName: name,
        productName: "",
        quantity: 500,
        unit,
        dateKind: "expiry",
        date: TODAY,
        expiryDate: TODAY,
        daysUntil: 0,
        status: "today",
        occurredAt: "",
      }),
    );
  const { ingredients: rows } = normalizeSavedRecipe(recipeOf(items.map(({ name }) => `100 g ${name}`)));
  const recipe = normalizeSavedRecipe(recipeOf([]));
  // The recipes share the row objects, and the two steps mix them: row 2 of recipe 1 takes 1 × 7 +
  // 2 × 131 = 269, wrapped round at the number of rows.
  const recipes = Array.from({ length: 2000 }, (_, at) => ({
    ...recipe,
    id: `recipe-${at}`,
    title: `Recipe ${at}`,
    recipeBookPlacements: [{ bookId: MASTER_RECIPE_BOOK_ID }],
    ingredients: Array.from({ length: 12 }, (_, row) => rows[(at * 7 + row * 131) % rows.length]!),
  }));
  return { items, reminders, recipes };
}

/** Opens the page of recipes, and gives what closes it. */
function open({ items, reminders, recipes }: Kitchen): () => void {
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  flushSync(() =>
    root.render(
      <MobileAppShell>
        <UseSoonRecipes
          enabled
          lots={reminders}
          allDateLots={reminders}
          warningDays={14}
          today={TODAY}
          pantryItems={items}
          pantryProfiles={[]}
          recipes={recipes}
          recipesLoading={false}
          loadedRecipeBookIds={[MASTER_RECIPE_BOOK_ID]}
          unitSystem="metric"
          servings={4}
          state={{ open: true, showRecipes: true, recipeId: null }}
          onStateChange={() => {}}
          onOpenIngredient={() => {}}
          onClose={() => {}}
        />
      </MobileAppShell>,
    ),
  );
  return () => {
    root.unmount();
    host.remove();
  };
}
