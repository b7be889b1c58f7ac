import { expect, test } from "vitest";
import { findConnectedMilIngredientByExactName } from "../identity/lookup";
import { convertGramsToMlByDensity, convertMlToGramsByDensity, getIngredientMeasurementProfile } from "./densities";

const BROWN_SUGAR = findConnectedMilIngredientByExactName("Brown Sugar")!.ingredientId;

test("an ingredient's density is what its weighed forms agree on", () => {
  const profile = {
    ingredientId: BROWN_SUGAR,
    ingredientName: "Brown Sugar",
    approvedStockUnit: "g",
    defaultPantryUnit: "g",
    densityProfile: {
      ingredientId: BROWN_SUGAR,
      pantryStockUnit: "g",
      densityGPerMl: 0.8,
      densityStatus: "APPROVED_BASELINE",
      densityAuthority: "PROVENDI_SOURCE_OF_TRUTH",
      densityBasis: "consistent densities from All ingredients (granulated/powdered, loose, packed)",
    },
  };
  for (const idOrName of [BROWN_SUGAR, "brown-sugar"]) {
    expect(getIngredientMeasurementProfile(idOrName)).toEqual(profile);
  }
});

test.each([
  // Only weighed rows take part, so a text that calls cream liquid still gets the density of the spoonable form.
  ["Cream", "liquid cream", 0.98, "approved density from All ingredients (spoonable)"],
  ["Brown Sugar", "packed brown sugar", 0.88, "approved density from All ingredients (packed)"],
])("%s written as %j has the density %d", (name, context, densityGPerMl, densityBasis) => {
  expect(getIngredientMeasurementProfile(name, context)?.densityProfile).toMatchObject({ densityGPerMl, densityBasis });
});

test("without weighed rows an ingredient has a profile but no density, and a household's own has neither", () => {
  expect(getIngredientMeasurementProfile("ING-000087")).toMatchObject({
    approvedStockUnit: "ml",
    densityProfile: undefined,
  });
  expect(getIngredientMeasurementProfile("Egg")).toMatchObject({
    approvedStockUnit: undefined,
    defaultPantryUnit: "each",
  });
  expect(getIngredientMeasurementProfile("pantry-custom-1")).toBeUndefined();
});

test("volumes and weights convert through the density", () => {
  const reason = "consistent densities from All ingredients (granulated/powdered, loose, packed)";
  expect(convertMlToGramsByDensity(BROWN_SUGAR, 100)).toEqual({ value: 80, unit: "g", reason });
  expect(convertGramsToMlByDensity(BROWN_SUGAR, 100)).toEqual({ value: 125, unit: "ml", reason });
  expect(convertGramsToMlByDensity(BROWN_SUGAR, 0)?.value).toBe(0);
  expect(convertMlToGramsByDensity(BROWN_SUGAR, -1)).toBeUndefined();
  expect(convertMlToGramsByDensity("ING-000087", 100)).toBeUndefined();
});
