import { readPantryState } from "../../pantry/pantryState";
import { readSettingsRecords, saveSettingsRecords } from "../../settings/settings";
import { joinEdits } from "../../sync/service/formEdits";
import { byText } from "../../sync/service/sharedStore";
import { getRecipeBookPlacements, recipeIsInRecipeBooks } from "../recipeBooks";
import { readRecipeVault } from "../vault/vaultStore";
import readLoadedRecipeBooks, { saveLoadedRecipeBookIds } from "./loadedBooks";
import { readRecipeBookStructure, readStoredRecipeBooks } from "./recipeBookStructure";
import { applyProvendiStartupEnvironment } from "./startupSelection";

/** Loads these books now, and whenever the app is opened. `opened` are those that the choice began with. */
export function chooseStartupBooks(ids: readonly string[], opened: readonly string[]): void {
  const { merged } = readSettingsRecords();
  const edits = { newest: merged.defaultLoadedRecipeBookIds, edited: [...ids], madeFrom: [...opened] };
  saveSettingsRecords({ ...merged, defaultLoadedRecipeBookIds: joinEdits(edits, { lists: { "": byText } }) });
  loadStartupBooks();
}

/** Loads the household's books for the start. What else is loaded stays, or the book made yesterday would seem lost. */
function loadStartupBooks(): void {
  // Books that can't be read for now would count as gone.
  if (readStoredRecipeBooks().books.status === "malformed") return;
  const settings = readSettingsRecords().merged;
  const { loadedRecipeBookIds } = readLoadedRecipeBooks();
  applyProvendiStartupEnvironment(
    {
      ...settings,
      defaultLoadedPantryIds: [...readPantryState().value.loadedPantryIds],
      defaultLoadedRecipeBookIds: [...new Set([...loadedRecipeBookIds, ...settings.defaultLoadedRecipeBookIds])],
    },
    readRecipeBookStructure().books.map(({ id }) => id),
  );
}

/**
 * The same for recipes that nobody has put into a book on this device: they came from its household, or with an earlier
 * version. Where no loaded book has any, those that do are loaded as well.
 */
export function loadBooksWithRecipes(): void {
  loadStartupBooks();
  if (readStoredRecipeBooks().books.status === "malformed") return;
  const recipes = readRecipeVault().value;
  const { loadedRecipeBookIds } = readLoadedRecipeBooks();
  if (recipes.some((recipe) => recipeIsInRecipeBooks(recipe, loadedRecipeBookIds))) return;
  const holding = recipes.flatMap(getRecipeBookPlacements).map(({ bookId }) => bookId);
  saveLoadedRecipeBookIds([...loadedRecipeBookIds, ...holding]);
}
