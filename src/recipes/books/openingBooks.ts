import readPantriesAhead from "../../pantry/readPantriesAhead";
import { isOnlyWindow } from "../../storage/locks";
import { keepWindowValue, readWindowValue } from "../../storage/windowStore";
import { withStoredData } from "../../storage/withStoredData";
import { recipeList } from "../vault/vaultStore";
import { loadBooksWithRecipes } from "./startupBooks";

const LEFT_AT_KEY = "provendi:left-at";
/** A reload takes seconds. A browser that brings back yesterday's windows brings back what they remembered, too. */
const LONGEST_RELOAD_MS = 15_000;

/** Loads the household's books when the app is opened, and others if these have no recipes: not at a reload, nor for a second window. */
export default function loadBooksAtOpening(): () => void {
  const isReloaded = Date.now() - Number(readWindowValue(LEFT_AT_KEY)) < LONGEST_RELOAD_MS;
  const leave = () => keepWindowValue(LEFT_AT_KEY, `${Date.now()}`);
  window.addEventListener("pagehide", leave);
  const loadBooks = async () => {
    // A reloaded window asks as well: the next one has to find it.
    const isOnly = await isOnlyWindow();
    if (isReloaded || !isOnly) return;
    await readPantriesAhead();
    await recipeList.readAhead();
    await withStoredData(loadBooksWithRecipes);
  };
  void loadBooks();
  return () => window.removeEventListener("pagehide", leave);
}
