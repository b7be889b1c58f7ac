import { lazy } from "../base/lazy";
import {
  CONNECTED_MIL_CUP_SPOON_WEIGHTS,
  CONNECTED_MIL_DEFAULT_WEIGHTS,
  CONNECTED_MIL_PACKAGE_RULES,
} from "./catalogueTables";
import { groupConnectedMilRowsByIngredient } from "./identity/catalogueIndex";

// The rows that the tables hold about one ingredient, in table order. An id that may be retired is resolved before.
export const getPackageRuleRows = groupAtFirstUse(CONNECTED_MIL_PACKAGE_RULES);
export const getCupSpoonWeights = groupAtFirstUse(CONNECTED_MIL_CUP_SPOON_WEIGHTS);
export const getDefaultWeights = groupAtFirstUse(CONNECTED_MIL_DEFAULT_WEIGHTS);

function groupAtFirstUse<Row extends { readonly ingredientId: string }>(table: readonly Row[]) {
  const getGroups = lazy(() => groupConnectedMilRowsByIngredient(table));
  return (ingredientId: string): readonly Row[] => getGroups().get(ingredientId) ?? [];
}
