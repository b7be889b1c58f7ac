import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";
import {
  findConnectedMilIngredientRecipeTextMatch,
  findConnectedMilIngredientSpan,
  resolveConnectedMilIngredientIdentityFromRecipeTypo,
  resolveMisspelledConnectedMilName,
} from "../../catalogue/identity/recipeTextMatch";
import { remembered } from "../memory";

/** No ingredient is named at greater length; a paragraph is not worth searching. */
const LONGEST_NAME = 200;

/** A look-up as the rules for recipe text ask it: many times for the same few words. */
const forRecipes = <Found>(find: (text: string) => Found | undefined) =>
  remembered((text) => (text.length > LONGEST_NAME ? undefined : find(text)));

export const resolveIngredient = forRecipes((text) => resolveConnectedMilIngredientIdentity(text));
export const resolveIngredientTypo = forRecipes(
  (text) => resolveConnectedMilIngredientIdentityFromRecipeTypo(text) ?? resolveMisspelledConnectedMilName(text),
);
export const matchIngredient = forRecipes((text) => findConnectedMilIngredientRecipeTextMatch(text));
export const findIngredientSpan = forRecipes((text) => findConnectedMilIngredientSpan(text));

/** Whether a text is a name for which the catalogue only has kinds. */
export const isGeneralName = (text: string) =>
  /^(?:dip|nut butter|(?:(?:crisp|green|leafy|mixed|side) )?salad|syrup)$/i.test(text);
