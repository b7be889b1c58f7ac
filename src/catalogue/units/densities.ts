import { roundTo } from "../../base/numbers";
import { findPantryTemplate } from "../display/templates";
import { findConnectedMilIngredientById, findConnectedMilIngredientByNameOrAlias } from "../identity/lookup";
import { getCupSpoonWeights } from "../ingredientRows";
import { consensusDensity, densityFromCupSpoonWeight, filterCupSpoonWeightsByForm } from "./cupSpoonWeights";
import { toBaseStockUnit } from "./unitRegistry";

/** The one density by which an ingredient's volumes are weighed for the pantry. */
export interface DensityProfile {
  readonly ingredientId: string;
  readonly pantryStockUnit: "g" | "ml";
  readonly densityGPerMl: number;
  readonly densityStatus: "APPROVED_BASELINE";
  readonly densityAuthority: "PROVENDI_SOURCE_OF_TRUTH";
  /** The forms whose cup and spoon weights gave the density. */
  readonly densityBasis: string;
}
