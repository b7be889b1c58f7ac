export type { RecipeBook, RecipeBookChapter, RecipeBookPlacement, RecipeBookStructure } from "./recipeRecords";
