import { MASTER_RECIPE_BOOK_ID } from "../../storage/keys";
import type { RecipeBook, RecipeBookChapter, RecipeImportMode } from "../recipeRecords";

export const IMPORTED_RECIPES_BOOK_ID = "imported-recipes";
export const SCANNED_RECIPES_BOOK_ID = "scanned-recipes";
export const VIDEO_RECIPES_BOOK_ID = "video-recipes";
export const VIDEO_ONLY_RECIPES_BOOK_ID = "video-only-recipes";
export const PHOTO_ONLY_RECIPES_BOOK_ID = "photo-only-recipes";

const SCANNED_RECIPES_BOOK_NAME = "Scanned Recipes";
const VIDEO_RECIPES_BOOK_NAME = "Video Recipes";
const VIDEO_ONLY_RECIPES_BOOK_NAME = "Video Only Recipes";
const PHOTO_ONLY_RECIPES_BOOK_NAME = "Photo Only Recipes";

/** Videos without a written recipe have a book of their own. */
export function getVideoRecipeBookId(importMode: RecipeImportMode | undefined): string {
  return importMode === "videoOnly" ? VIDEO_ONLY_RECIPES_BOOK_ID : VIDEO_RECIPES_BOOK_ID;
}

export function getVideoRecipeBookName(importMode: RecipeImportMode | undefined): string {
  return importMode === "videoOnly" ? VIDEO_ONLY_RECIPES_BOOK_NAME : VIDEO_RECIPES_BOOK_NAME;
}

/** A built-in book or chapter whose stored record carries its marker as description is retired. */
export const DELETED_RECIPE_BOOK_MARKER = "provendi:deleted-recipe-book";
export const DELETED_RECIPE_BOOK_CHAPTER_MARKER = "provendi:deleted-recipe-book-chapter";

export const BUILT_IN_RECIPE_BOOKS: readonly RecipeBook[] = (
  [
    [MASTER_RECIPE_BOOK_ID, "Master Recipe Book", "master", "The household's main, editable recipe collection."],
    [
      IMPORTED_RECIPES_BOOK_ID,
      "Imported Recipes",
      "imported",
      "Default holding book for newly imported recipes before they are cleaned and moved.",
    ],
    [
      SCANNED_RECIPES_BOOK_ID,
      SCANNED_RECIPES_BOOK_NAME,
      "scanned",
      "Recipe-photo OCR imports kept as their own reviewable recipe book.",
    ],
    [
      VIDEO_RECIPES_BOOK_ID,
      VIDEO_RECIPES_BOOK_NAME,
      "video",
      "Recipes imported from cooking videos, with the original video retained as their source.",
    ],
    [
      VIDEO_ONLY_RECIPES_BOOK_ID,
      VIDEO_ONLY_RECIPES_BOOK_NAME,
      "video",
      "Cooking videos without a trustworthy written recipe, retained for viewing and manual completion.",
    ],
    [
      PHOTO_ONLY_RECIPES_BOOK_ID,
      PHOTO_ONLY_RECIPES_BOOK_NAME,
      "scanned",
      "Handwritten or photographed recipes kept as named original photos without OCR or recipe analysis.",
    ],
  ] as const
).map(([id, name, kind, description]) => ({
  id,
  name,
  kind,
  isProtected: false,
  isEditable: true,
  description,
  createdAt: "2026-07-13T00:00:00.000Z",
  updatedAt: "2026-07-13T00:00:00.000Z",
}));

/** The chapters of the Master Recipe Book. */
export const BUILT_IN_RECIPE_BOOK_CHAPTERS: readonly RecipeBookChapter[] = (
  [
    ["mrb-breakfast", "Breakfast", "eatingTime", 10, "Morning meal recipes."],
    ["mrb-elevenses", "Elevenses", "eatingTime", 20, "Mid-morning tea, coffee, biscuits, and small bites."],
    ["mrb-brunch", "Brunch", "eatingTime", 30, "Late-morning breakfast/lunch recipes."],
    ["mrb-lunch", "Lunch", "eatingTime", 40, "Midday meals and portable recipes."],
    [
      "mrb-afternoon-tea-linner",
      "Afternoon Tea",
      "eatingTime",
      50,
      "Late-afternoon light meals and tea table recipes.",
    ],
    ["mrb-dinner", "Dinner", "eatingTime", 60, "Main evening meal recipes."],
    ["mrb-supper", "Supper", "eatingTime", 70, "Light informal evening meals."],
    ["mrb-snacktime", "Snacktime", "eatingTime", 80, "Anytime snacks and small recipes."],
    [
      "mrb-hors-doeuvre-amuse-bouche",
      "Hors d'oeuvre / Amuse-bouche",
      "course",
      110,
      "Small opening bites before the meal.",
    ],
    ["mrb-appetizer", "Appetizer", "course", 120, "Starter course recipes."],
    ["mrb-soup", "Soup", "course", 130, "Soup course recipes."],
    ["mrb-salad", "Salad", "course", 140, "Salad course and side salad recipes."],
    ["mrb-fish-seafood", "Fish / Seafood", "course", 150, "Fish and shellfish course recipes."],
    ["mrb-main-course", "Main Course", "course", 160, "Primary main course recipes."],
    ["mrb-palate-cleanser", "Palate Cleanser", "course", 170, "Small palate-cleansing recipes."],
    ["mrb-second-main-roast", "Second Main Course / Roast", "course", 180, "Roasts and second-main recipes."],
    ["mrb-cheese-course", "Cheese Course", "course", 190, "Cheese-board and cheese-course recipes."],
    ["mrb-dessert", "Dessert", "course", 200, "Dessert recipes."],
    ["mrb-mignardise", "Mignardise", "course", 210, "Small sweets served after dessert."],
    ["mrb-drinks-beverages", "Drinks & Beverages", "drinks", 310, "General drinks and beverage recipes."],
    ["mrb-cocktails", "Cocktails", "drinks", 320, "Alcoholic mixed drinks."],
    ["mrb-mocktails", "Mocktails", "drinks", 330, "Non-alcoholic mixed drinks."],
    ["mrb-hot-drinks", "Hot Drinks", "drinks", 340, "Coffee, tea, cocoa, and warm drinks."],
    [
      "mrb-dressings-sauces",
      "Dressings & Sauces",
      "library",
      400,
      "Dressings, vinaigrettes, sauces, dips, and condiment-style base recipes.",
    ],
    [
      "mrb-base-recipes",
      "Base Recipes",
      "library",
      410,
      "Stocks, sauces, doughs, dressings, and recipe-inside-recipe building blocks.",
    ],
  ] as const
).map(([id, name, group, sortOrder, description]) => ({
  id,
  recipeBookId: MASTER_RECIPE_BOOK_ID,
  name,
  group,
  sortOrder,
  description,
}));
