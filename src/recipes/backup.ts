import { isListOf, isText } from "../base/guards";
import { STORAGE_KEYS } from "../storage/keys";
import type { SubjectBackup } from "../storage/subjectBackup";

/** The recipes with their books, and what the household means to cook. */
const recipesBackup: SubjectBackup = {
  stores: [
    {
      key: STORAGE_KEYS.recipes,
      place: "recipes",
      label: "recipe data",
      isValid: Array.isArray,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.recipeBooks,
      place: "recipeBooks",
      label: "recipe book data",
      isValid: Array.isArray,
      untouched: [],
    },
    {
      key: STORAGE_KEYS.recipeBookChapters,
      place: "recipeBookChapters",
      label: "recipe book chapter data",
      isValid: Array.isArray,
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
      isValid: Array.isArray,
      untouched: [],
    },
  ],
};
export default recipesBackup;
