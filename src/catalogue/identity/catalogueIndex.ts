import { groupBy } from "../../base/groups";
import { lazy } from "../../base/lazy";
import { compareCodeUnits } from "../../base/order";
import type { ConnectedMilAlias, ConnectedMilConflict, ConnectedMilIngredient } from "../catalogueData";
import { CONNECTED_MIL_ALIASES, CONNECTED_MIL_CONFLICTS, CONNECTED_MIL_INGREDIENTS } from "../catalogueTables";
import { isIngredientDescriptorWord } from "./ingredientWords";
import { normalizeConnectedMilKey, singularizeConnectedMilKey, toConnectedMilInflectionKey } from "./keys";
import { buildTypoIndex, type TypoIndex } from "./typoIndex";

/** Every way from a text or an id to a catalogue row. Where two rows give one key, the later one has it. */
export interface CatalogueIndex {
  readonly ingredientById: ReadonlyMap<string, ConnectedMilIngredient>;
  readonly idByName: ReadonlyMap<string, string>;
  readonly idByAlias: ReadonlyMap<string, string>;
  /** Singular forms of names and safe aliases, as far as only one ingredient has them. */
  readonly idByInflectionKey: ReadonlyMap<string, string>;
  /** Singular forms that several ingredients share, and which therefore find none. */
  readonly inflectionCollisions: readonly InflectionOwners[];
  readonly aliasesByIngredient: ReadonlyMap<string, readonly ConnectedMilAlias[]>;
  readonly conflictKeysByIngredient: ReadonlyMap<string, ReadonlySet<string>>;
  /** How many words the longest name or safe alias has. */
  readonly longestName: number;
  /** Only recipe lines need it. */
  readonly getTypos: () => TypoIndex;
}

interface InflectionOwners {
  readonly key: string;
  readonly ingredientIds: readonly string[];
}

/** The index of the shipped catalogue. */
export const getCatalogueIndex = lazy(() =>
  buildCatalogueIndex(CONNECTED_MIL_INGREDIENTS, CONNECTED_MIL_ALIASES, CONNECTED_MIL_CONFLICTS),
);

export function buildCatalogueIndex(
  ingredients: readonly ConnectedMilIngredient[],
  aliases: readonly ConnectedMilAlias[],
  conflicts: readonly ConnectedMilConflict[],
): CatalogueIndex {
  const safeAliases = aliases.filter((alias) => alias.safeAutoMatch);
  const names = listKeys(ingredients, (row) => row.ingredientName);
  const aliasKeys = listKeys(safeAliases, (row) => row.approvedAlias);
  const owners = listInflectionOwners([...names, ...aliasKeys]);
  const ingredientById = new Map(ingredients.map((row) => [row.ingredientId, row]));
  const idByName = new Map(names);
  const idByAlias = new Map(aliasKeys);
  // Bacon is called rashers, and what is crunchy is no single Crunchie.
  const isDescription = (key: string) => isIngredientDescriptorWord(key) && !idByName.has(key) && !idByAlias.has(key);
  const idByInflectionKey = new Map(
    owners
      .filter(({ key, ingredientIds }) => ingredientIds.length === 1 && !isDescription(key))
      .map(({ key, ingredientIds }) => [key, ingredientIds[0]!]),
  );
  return {
    ingredientById,
    idByName,
    idByAlias,
    idByInflectionKey,
    inflectionCollisions: owners.filter((owner) => owner.ingredientIds.length > 1),
    aliasesByIngredient: groupConnectedMilRowsByIngredient(safeAliases),
    conflictKeysByIngredient: new Map(
      Array.from(groupConnectedMilRowsByIngredient(conflicts), ([id, rows]) => [
        id,
        new Set(listKeys(rows, (row) => row.conflictTerm).map(([key]) => key)),
      ]),
    ),
    longestName: Math.max(1, ...[...names, ...aliasKeys].map(([key]) => key.split(" ").length)),
    getTypos: lazy(() =>
      buildTypoIndex(new Set(owners.map(({ key }) => key)), idByInflectionKey, (id) =>
        getCategoryWords(ingredientById.get(id)),
      ),
    ),
  };
}

/** The key and the ingredient of each row. Texts in another script have no key and are left out: they would be one. */
function listKeys<Row extends { readonly ingredientId: string }>(
  rows: readonly Row[],
  textOf: (row: Row) => string,
): [key: string, ingredientId: string][] {
  return rows
    .map((row): [string, string] => [normalizeConnectedMilKey(textOf(row)), row.ingredientId])
    .filter(([key]) => key !== "");
}

function listInflectionOwners(keys: readonly (readonly [key: string, ingredientId: string])[]): InflectionOwners[] {
  const groups = groupBy(keys, ([key]) => singularizeConnectedMilKey(key));
  return Array.from(groups, ([key, members]) => ({
    key,
    ingredientIds: [...new Set(members.map(([, id]) => id))].sort(compareCodeUnits),
  }));
}

/** The words of an ingredient's category and subcategory, in their singular forms. */
export function getCategoryWords(ingredient: ConnectedMilIngredient | undefined): ReadonlySet<string> {
  const { category = "", subcategory = "" } = ingredient ?? {};
  return new Set(toConnectedMilInflectionKey(`${category} ${subcategory}`).split(" "));
}

/** The rows of each ingredient, in table order. */
export function groupConnectedMilRowsByIngredient<Row extends { readonly ingredientId: string }>(
  rows: readonly Row[],
): Map<string, Row[]> {
  return groupBy(rows, (row) => row.ingredientId);
}
