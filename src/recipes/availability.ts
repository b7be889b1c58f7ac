export { RECIPE_AVAILABILITY_DATA_VERSION } from "../catalogue/catalogueData";
export type {
  IngredientAvailability,
  RecipeAvailabilitySnapshot,
  RecipeAvailabilitySummary,
} from "./availabilityRecords";
