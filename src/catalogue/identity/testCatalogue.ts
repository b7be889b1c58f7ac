import type { ConnectedMilAlias, ConnectedMilConflict, ConnectedMilIngredient } from "../catalogueData";
import { buildCatalogueIndex, type CatalogueIndex } from "./catalogueIndex";

/** A small catalogue for tests: names by id, then aliases and conflict terms as pairs of id and text. */
export function buildTestCatalogue(
  names: Record<string, string>,
  aliases: [id: string, alias: string, safeAutoMatch?: boolean][] = [],
  conflicts: [id: string, term: string][] = [],
  categories: Record<string, string> = {},
): CatalogueIndex {
  return buildCatalogueIndex(
    Object.entries(names).map(
      ([ingredientId, ingredientName]) =>
        ({
          ingredientId,
          ingredientName,
          category: categories[ingredientId] ?? "",
          subcategory: "",
        }) as ConnectedMilIngredient,
    ),
    aliases.map(
      ([ingredientId, approvedAlias, safeAutoMatch = true]) =>
        ({ ingredientId, approvedAlias, safeAutoMatch }) as ConnectedMilAlias,
    ),
    conflicts.map(([ingredientId, conflictTerm]) => ({ ingredientId, conflictTerm }) as ConnectedMilConflict),
  );
}
