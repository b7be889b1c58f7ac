import { groupBy } from "../../base/groups";
import { lazy } from "../../base/lazy";
import { compareCodeUnits } from "../../base/order";
import type { ConnectedMilAlias, ConnectedMilConflict, ConnectedMilIngredient } from "../catalogueData";
import { CONNECTED_MIL_ALIASES, CONNECTED_MIL_CONFLICTS, CONNECTED_MIL_INGREDIENTS } from "../catalogueTables";
import { normalizeConnectedMilKey, toConnectedMilInflectionKey } from "./keys";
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
  readonly typos: TypoIndex;
}

export interface InflectionOwners {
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
  const names = ingredients.map((row) => [row.ingredientName, row.ingredientId] as const);
  const aliasTexts = safeAliases.map((row) => [row.approvedAlias, row.ingredientId] as const);
  const ingredientById = new Map(ingredients.map((row) => [row.ingredientId, row]));
  const idByName = indexByKey(names);
  const idByAlias = indexByKey(aliasTexts);
  const owners = collectInflectionOwners([...names, ...aliasTexts]);
  const idByInflectionKey = new Map(
    owners.filter((owner) => owner.ingredientIds.length === 1).map((owner) => [owner.key, owner.ingredientIds[0]!]),
  );
  return {
    ingredientById,
    idByName,
    idByAlias,
    idByInflectionKey,
    inflectionCollisions: owners.filter((owner) => owner.ingredientIds.length > 1),
    aliasesByIngredient: groupConnectedMilRowsByIngredient(safeAliases),
    conflictKeysByIngredient: new Map(
      [...groupConnectedMilRowsByIngredient(conflicts)].map(([id, rows]) => [
        id,
        new Set(indexByKey(rows.map((row) => [row.conflictTerm, id])).keys()),
      ]),
    ),
    longestName: Math.max(1, ...[...idByName.keys(), ...idByAlias.keys()].map((key) => key.split(" ").length)),
    typos: buildTypoIndex(idByInflectionKey, (id) => getCategoryWords(ingredientById.get(id))),
  };
}

/** The words of an ingredient's category and subcategory, in their singular forms. */
export function getCategoryWords(ingredient: ConnectedMilIngredient | undefined): Set<string> {
  return new Set(toConnectedMilInflectionKey(`${ingredient?.category} ${ingredient?.subcategory}`).split(" "));
}

type TextAndId = readonly [text: string, ingredientId: string];

/** Texts without a key, such as a name in another script, are left out: they would all be one. */
function indexByKey(texts: readonly TextAndId[]): Map<string, string> {
  const index = new Map(texts.map(([text, id]) => [normalizeConnectedMilKey(text), id]));
  index.delete("");
  return index;
}

function collectInflectionOwners(texts: readonly TextAndId[]): InflectionOwners[] {
  const owners = new Map<string, Set<string>>();
  for (const [text, id] of texts) {
    const key = toConnectedMilInflectionKey(text);
    owners.set(key, (owners.get(key) ?? new Set()).add(id));
  }
  owners.delete("");
  return Array.from(owners, ([key, ids]) => ({ key, ingredientIds: [...ids].sort(compareCodeUnits) }));
}

/** The rows of each ingredient, in table order. */
export function groupConnectedMilRowsByIngredient<Row extends { readonly ingredientId: string }>(
  rows: readonly Row[],
): Map<string, Row[]> {
  return groupBy(rows, (row) => row.ingredientId);
}
