import { messageOf } from "../../base/errors";
import { toFileStamp } from "../../base/fileStamp";
import { isOneOf, uniqueTrimmedStrings } from "../../base/guards";
import { createPrefixedId } from "../../base/ids";
import { UNKNOWN_TIME } from "../../base/unknownTime";
import { IMPORTED_RECIPES_BOOK_ID } from "../../recipes/books/builtInRecipeBooks";
import { toNameKey } from "../../recipes/books/recipeBookStructure";
import { findRecipeBook, getRecipeBookPlacements, withRecipeBookPlacements } from "../../recipes/recipeBooks";
import type { RecipeBookPlacement, RecipeBookStructure, SavedRecipe } from "../../recipes/recipeRecords";
import { APP_VERSION } from "../../shell/appVersion";
import { STORAGE_SCHEMA_VERSION } from "../../storage/keys";
import { readRecipePictures } from "./readPictures";
import {
  assertRecipeCollection,
  RECIPE_COLLECTION_FORMAT,
  type RecipeCollectionData,
  type RecipeCollectionScope,
  type RecipeCollectionTransfer,
  summarizeRecipeCollection,
} from "./recipeCollection";
import { type RecipeLibraryState, readRecipeLibraryState } from "./recipeLibrary";
import { IMPORT_MODES, isRecipeSection, SOURCE_TYPES } from "./transferGuards";

export interface ExportedRecipes {
  readonly transfer: RecipeCollectionTransfer;
  /** The recipes some of whose pictures can't be read any more. */
  readonly leftOut: readonly string[];
}

/** The household's recipes, or those of some books, with all that belongs to them. */
export async function exportRecipeCollection(
  scope: RecipeCollectionScope,
  createdAt = new Date().toISOString(),
): Promise<ExportedRecipes> {
  const selection = selectRecipeCollectionExport(readRecipeLibraryState(), scope);
  const { sourceMedia, displayMedia, incomplete } = await readRecipePictures(selection.recipes);
  const recipes = selection.recipes.map(({ originalRecipeMediaId = "", displayImageMediaId = "", ...recipe }) => ({
    ...recipe,
    ...(Object.hasOwn(sourceMedia, originalRecipeMediaId) && { originalRecipeMediaId }),
    ...(Object.hasOwn(displayMedia, displayImageMediaId) && { displayImageMediaId }),
  }));
  const data = { ...selection, recipes, sourceMedia, displayMedia };
  const transfer = {
    format: RECIPE_COLLECTION_FORMAT,
    transferVersion: 1,
    appSchemaVersion: STORAGE_SCHEMA_VERSION,
    exportedByAppVersion: APP_VERSION,
    createdAt,
    scope:
      scope.kind === "selected-books" ? { ...scope, recipeBookIds: uniqueTrimmedStrings(scope.recipeBookIds) } : scope,
    data,
    summary: summarizeRecipeCollection(data),
  } as const;
  try {
    assertRecipeCollection(transfer);
  } catch (error) {
    throw new Error(`Cannot create a trustworthy recipe transfer: ${messageOf(error, "")}`, { cause: error });
  }
  const leftOut = selection.recipes.filter(({ originalRecipeMediaId = "", displayImageMediaId = "" }) =>
    [originalRecipeMediaId, displayImageMediaId].some((id) => incomplete.has(id)),
  );
  return { transfer, leftOut: leftOut.map(({ title }) => title) };
}

export function recipeCollectionFileName(createdAt: string, isSafetyBackup = false): string {
  return `Provendi-${isSafetyBackup ? "Recipe-Safety-Backup" : "Recipes-and-Books"}-${toFileStamp(createdAt)}.json`;
}

/** The recipes of the scope. Each keeps all of its places, so their other books come along. */
function selectRecipeCollectionExport(
  { recipes, structure }: RecipeLibraryState,
  scope: RecipeCollectionScope,
): Omit<RecipeCollectionData, "sourceMedia" | "displayMedia"> {
  const { books, chapters } = completeStructure(structure);
  const ids = new Set<string>();
  const placed = recipes.map((recipe) => {
    const id = recipe.id.trim() === "" || ids.has(recipe.id) ? createPrefixedId("recipe") : recipe.id;
    ids.add(id);
    const places = getRecipeBookPlacements(recipe).map((place) => findPlace(place, { books, chapters }));
    return withRecipeBookPlacements({ ...completeForFile(recipe), id }, places);
  });
  if (scope.kind === "complete-library") return { recipes: placed, recipeBooks: books, recipeBookChapters: chapters };

  const chosen = uniqueTrimmedStrings(scope.recipeBookIds);
  if (chosen.length === 0) throw new Error("Choose at least one recipe book to export.");
  if (!chosen.every((id) => findRecipeBook(id, structure))) {
    throw new Error("One or more selected recipe books no longer exist.");
  }
  const inChosen = placed.filter(({ recipeBookIds }) => recipeBookIds?.some((id) => chosen.includes(id)));
  const needed = new Set([...chosen, ...inChosen.flatMap(({ recipeBookIds = [] }) => recipeBookIds)]);
  return {
    recipes: inChosen,
    recipeBooks: books.filter(({ id }) => needed.has(id)),
    recipeBookChapters: chapters.filter(({ recipeBookId }) => needed.has(recipeBookId)),
  };
}

/** What two devices did at once may have left two of one name. Recipes without a book of their own need the general one. */
function completeStructure({ books, chapters }: RecipeBookStructure): RecipeBookStructure {
  const general = findRecipeBook(IMPORTED_RECIPES_BOOK_ID)!;
  const all = books.some(({ id }) => id === general.id) ? books : [...books, general];
  const times = ({ createdAt, updatedAt }: { readonly createdAt: string; readonly updatedAt: string }) => ({
    createdAt: createdAt.trim() || UNKNOWN_TIME,
    updatedAt: updatedAt.trim() || UNKNOWN_TIME,
  });
  return {
    books: numberNames(all, () => "", "Recipe Book").map((book) => ({ ...book, ...times(book) })),
    chapters: numberNames(chapters, ({ recipeBookId }) => recipeBookId, "Chapter"),
  };
}

/** Gives each name of a group a number when an earlier row has it: one that no other row has in its name already. */
function numberNames<Row extends { readonly name: string }>(
  rows: readonly Row[],
  groupOf: (row: Row) => string,
  nameless: string,
): readonly Row[] {
  const keyOf = (row: Row, name: string) => `${groupOf(row)}\n${toNameKey(name)}`;
  const taken = new Set<string>();
  const own = new Set(rows.map((row) => keyOf(row, row.name)));
  return rows.map((row) => {
    const base = row.name.trim() || nameless;
    let name = base;
    for (let count = 2; taken.has(keyOf(row, name)) || (count > 2 && own.has(keyOf(row, name))); count += 1) {
      name = `${base} (${count})`;
    }
    taken.add(keyOf(row, name));
    return name === row.name ? row : { ...row, name };
  });
}

/** Books and chapters may have been deleted on another device, while this recipe was changed here. */
function findPlace({ bookId, chapterId }: RecipeBookPlacement, { books, chapters }: RecipeBookStructure) {
  if (!books.some(({ id }) => id === bookId)) return { bookId: IMPORTED_RECIPES_BOOK_ID };
  const isHere = chapters.some(({ id, recipeBookId }) => id === chapterId && recipeBookId === bookId);
  return isHere && chapterId ? { bookId, chapterId } : { bookId };
}

/** The file asks for members that the app does without. Plans stay at home. */
function completeForFile(recipe: SavedRecipe): SavedRecipe {
  const { sourceType, importMode, timing, instructionGroups, createdAt = "", updatedAt = "" } = recipe;
  const times = Object.entries(timing ?? {}).filter(([, minutes]) => Number.isFinite(minutes));
  return {
    ...recipe,
    title: recipe.title.trim() ? recipe.title : "Recipe",
    sourceType: isOneOf(sourceType, SOURCE_TYPES) ? sourceType : "manual",
    importMode: isOneOf(importMode, IMPORT_MODES) ? importMode : "manual",
    timing: times.length > 0 ? Object.fromEntries(times) : undefined,
    instructionGroups: instructionGroups.filter(isRecipeSection),
    occasionIds: [],
    createdAt,
    updatedAt,
  };
}
