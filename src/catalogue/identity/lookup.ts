import { type ConnectedMilIngredient, resolveConnectedMilIngredientId } from "../catalogueData";
import { type CatalogueIndex, getCatalogueIndex } from "./catalogueIndex";
import { normalizeConnectedMilKey, singularizeConnectedMilKey, toConnectedMilInflectionKey } from "./keys";

// Every look-up gives the catalogue's own record or nothing, and never fails. Names and aliases lead to the row that
// carries them, whatever its status; only look-ups by id follow retired ids.

/** The ingredient that a stored id stands for today. Ids of a household's own ingredients find nothing. */
export function findConnectedMilIngredientById(
  id: string,
  { ingredientById } = getCatalogueIndex(),
): ConnectedMilIngredient | undefined {
  return ingredientById.get(resolveConnectedMilIngredientId(id));
}

/** The ingredient of this name; aliases don't count. */
export function findConnectedMilIngredientByExactName(
  name: string,
  { idByName, ingredientById } = getCatalogueIndex(),
): ConnectedMilIngredient | undefined {
  return ingredientById.get(idByName.get(normalizeConnectedMilKey(name)) ?? "");
}

/** The ingredient of this name, or else of this safe alias. */
export function findConnectedMilIngredientByNameOrAlias(
  name: string,
  index = getCatalogueIndex(),
): ConnectedMilIngredient | undefined {
  return findByNameOrAliasKey(normalizeConnectedMilKey(name), index);
}

/** The one ingredient that a free text names by its name, by a safe alias, or by a plural of either. */
export function resolveConnectedMilIngredientIdentity(
  text: string,
  index = getCatalogueIndex(),
): ConnectedMilIngredient | undefined {
  const named = resolveConnectedMilIngredientKey(normalizeConnectedMilKey(text), index);
  return (named && text.includes("/") && findFirstChoice(text, index)) || named;
}

/** "Butter/ghee" offers two foods, though "butter ghee" is a name of one. */
function findFirstChoice(text: string, index: CatalogueIndex): ConnectedMilIngredient | undefined {
  const foods = text.split("/").map((name) => resolveConnectedMilIngredientKey(normalizeConnectedMilKey(name), index));
  return foods.every(Boolean) && new Set(foods).size > 1 ? foods[0] : undefined;
}

/** The same for a text that is a key already. Whoever has its singular form hands it over. */
export function resolveConnectedMilIngredientKey(
  key: string,
  index: CatalogueIndex,
  singular?: string,
): ConnectedMilIngredient | undefined {
  return (
    findByNameOrAliasKey(key, index) ??
    index.ingredientById.get(index.idByInflectionKey.get(singular ?? singularizeConnectedMilKey(key)) ?? "")
  );
}

function findByNameOrAliasKey(
  key: string,
  { idByName, idByAlias, ingredientById }: CatalogueIndex,
): ConnectedMilIngredient | undefined {
  return ingredientById.get(idByName.get(key) ?? idByAlias.get(key) ?? "");
}

/** The safe aliases of an ingredient as people write them. */
export function getConnectedMilAliasesForIngredient(
  ingredientId: string,
  { aliasesByIngredient } = getCatalogueIndex(),
): string[] {
  return (aliasesByIngredient.get(ingredientId) ?? []).map((row) => row.approvedAlias);
}

/** Whether the name is a general one, for food of which the ingredient is only the everyday kind: "cheese" for Cheddar. */
export function isGeneralNameFor(
  name: string,
  ingredientId: string,
  { aliasesByIngredient } = getCatalogueIndex(),
): boolean {
  const key = toConnectedMilInflectionKey(name);
  return (aliasesByIngredient.get(ingredientId) ?? []).some(
    ({ aliasType, approvedAlias }) =>
      aliasType === "generic-default" && toConnectedMilInflectionKey(approvedAlias) === key,
  );
}

/** Whether the text is a term that must not be taken for this ingredient. */
export function isConnectedMilConflict(
  ingredientId: string,
  text: string,
  { conflictKeysByIngredient } = getCatalogueIndex(),
): boolean {
  return conflictKeysByIngredient.get(ingredientId)?.has(normalizeConnectedMilKey(text)) ?? false;
}

/** The ingredient of a record that carries an id, a name or both. The name counts when the id finds nothing. */
export function findConnectedMilIngredientOf(
  { ingredientId, ingredientName }: { readonly ingredientId?: string; readonly ingredientName?: string },
  index = getCatalogueIndex(),
): ConnectedMilIngredient | undefined {
  return (
    findConnectedMilIngredientById(ingredientId ?? "", index) ??
    resolveConnectedMilIngredientIdentity(ingredientName ?? "", index)
  );
}
