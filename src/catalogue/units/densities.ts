import { isFiniteNumber } from "../../base/guards";
import { roundTo } from "../../base/numbers";
import type { ConnectedMilPantryCatalogItem } from "../catalogueData";
import { findPantryTemplate } from "../display/templates";
import { findConnectedMilIngredientById, findConnectedMilIngredientByNameOrAlias } from "../identity/lookup";
import { getCupSpoonWeights } from "../ingredientRows";
import { consensusDensity, densityFromCupSpoonWeight, filterCupSpoonWeightsByForm } from "./cupSpoonWeights";
import { toBaseStockUnit } from "./unitRegistry";

/** The one density by which pantries turn an ingredient's volumes into weights and back. */
interface DensityProfile {
  readonly ingredientId: string;
  readonly pantryStockUnit: "g" | "ml";
  readonly densityGPerMl: number;
  readonly densityStatus: "APPROVED_BASELINE";
  readonly densityAuthority: "PROVENDI_SOURCE_OF_TRUTH";
  /** Names the forms whose cup and spoon weights gave the density. */
  readonly densityBasis: string;
}

/** How an ingredient is measured: the unit of its stock and, where its weights agree on one, its density. */
export interface IngredientMeasurementProfile {
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly approvedStockUnit?: "g" | "ml" | undefined;
  readonly defaultPantryUnit: string;
  readonly densityProfile?: DensityProfile | undefined;
}

/** The profile of the ingredient with this id, name or slug. The context may name its form. */
export function getIngredientMeasurementProfile(
  idOrName: string,
  context = "",
): IngredientMeasurementProfile | undefined {
  const ingredient = findConnectedMilIngredientById(idOrName) ?? findConnectedMilIngredientByNameOrAlias(idOrName);
  const template = findPantryTemplate(ingredient?.ingredientId ?? "");
  if (!template) return undefined;
  return {
    ingredientId: template.id,
    ingredientName: template.name,
    approvedStockUnit: getMeasuredStockUnit(template),
    defaultPantryUnit: template.defaultPantryUnit,
    densityProfile: findDensityProfile(template, context),
  };
}

export interface DensityConversion {
  readonly value: number;
  readonly unit: "g" | "ml";
  readonly reason: string;
}

export function convertMlToGramsByDensity(idOrName: string, ml: number, context = ""): DensityConversion | undefined {
  return convertByDensity(idOrName, ml, context, "g", (density) => ml * density);
}

export function convertGramsToMlByDensity(
  idOrName: string,
  grams: number,
  context = "",
): DensityConversion | undefined {
  return convertByDensity(idOrName, grams, context, "ml", (density) => grams / density);
}

function convertByDensity(
  idOrName: string,
  amount: number,
  context: string,
  unit: "g" | "ml",
  convert: (density: number) => number,
): DensityConversion | undefined {
  const profile = getIngredientMeasurementProfile(idOrName, context)?.densityProfile;
  if (!profile || !isFiniteNumber(amount) || amount < 0) return undefined;
  return { value: roundTo(convert(profile.densityGPerMl), 3), unit, reason: profile.densityBasis };
}

/** Pantries count only eggs; everything else has a stock unit that a density can lead to. */
function getMeasuredStockUnit({ defaultPantryUnit }: ConnectedMilPantryCatalogItem): "g" | "ml" | undefined {
  const unit = toBaseStockUnit(defaultPantryUnit);
  return unit === "g" || unit === "ml" ? unit : undefined;
}

function findDensityProfile(template: ConnectedMilPantryCatalogItem, context: string): DensityProfile | undefined {
  const pantryStockUnit = getMeasuredStockUnit(template);
  const weighed = getCupSpoonWeights(template.id).filter((row) => row.unit === "gram");
  const rows = filterCupSpoonWeightsByForm(weighed, context)
    .flatMap((row) => {
      const density = densityFromCupSpoonWeight(row);
      return density === undefined ? [] : { form: row.form, density };
    })
    .sort((a, b) => a.density - b.density);
  const densityGPerMl = consensusDensity(rows.map((row) => row.density));
  if (densityGPerMl === undefined || pantryStockUnit === undefined) return undefined;
  const forms = rows.map((row) => row.form).join(", ");
  return {
    ingredientId: template.id,
    pantryStockUnit,
    densityGPerMl,
    densityStatus: "APPROVED_BASELINE",
    densityAuthority: "PROVENDI_SOURCE_OF_TRUTH",
    densityBasis: `${rows.length > 1 ? "consistent densities" : "approved density"} from All ingredients (${forms})`,
  };
}
