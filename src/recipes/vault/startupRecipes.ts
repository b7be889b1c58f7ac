import type { LocalRecords } from "../../shell/pagePart";
import type { SavedRecipe } from "../recipeRecords";
import { readRecipeVault } from "./vaultStore";

declare module "../../shell/pagePart" {
  interface LocalRecords {
    readonly recipes: readonly SavedRecipe[];
    /** The stored text is no list of recipes. It stays as it is, and none can be changed. */
    readonly recipesUnreadable: boolean;
  }
}

export default function readStartupRecipes(): Pick<LocalRecords, "recipes" | "recipesUnreadable"> {
  const { value, status } = readRecipeVault();
  return { recipes: value, recipesUnreadable: status === "malformed" };
}
