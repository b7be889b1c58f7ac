/** Catalogue ingredients that stand for several: a recipe that names one needs each of its parts. */
export const COMBINED_RECIPE_INGREDIENT_PARTS: ReadonlyMap<string, readonly string[]> = new Map([
  // Salt and Pepper: Salt, Pepper
  ["ING-002073", ["ING-001444", "ING-001445"]],
]);
