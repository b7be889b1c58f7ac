import { isListOf, isText } from "../base/guards";
import { planStore } from "../plans/householdRecords";
import { STORAGE_KEYS } from "../storage/keys";
import type { SubjectBackup } from "../storage/subjectBackup";
import { recipeBookChapterStore, recipeBookStore, recipeStore } from "./householdRecords";

/** The recipes with their books, and what the household means to cook. */
const recipesBackup: SubjectBackup = {
  stores: [
    {
      key: STORAGE_KEYS.recipes,
      place: "recipes",
      label: "recipe data",
      isValid: recipeStore.isReadable,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.recipeBooks,
      place: "recipeBooks",
      label: "recipe book data",
      isValid: recipeBookStore.isReadable,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.recipeBookChapters,
      place: "recipeBookChapters",
      label: "recipe book chapter data",
      isValid: recipeBookChapterStore.isReadable,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.loadedRecipeBookIds,
      place: "loadedRecipeBookIds",
      label: "loaded recipe book selection",
      isValid: (value) => isListOf(value, isText),
      untouched: [],
    },
    {
      key: STORAGE_KEYS.recipeOccasions,
      place: "recipeOccasions",
      label: "recipe occasion data",
      isValid: planStore.isReadable,
      untouched: [],
    },
  ],
};
export default recipesBackup;
