import { normalizeConnectedMilKey } from "../../catalogue/identity/keys";
import type { RecipeIngredient } from "../recipeRecords";

interface IngredientVariantRule {
  readonly ingredientId: string;
  readonly defaultLabel: string;
  readonly defaultDisplayName: string;
  /** Names that leave the variant open, as catalogue keys. */
  readonly genericNames: readonly string[];
  /** What a name says beside its variant. */
  readonly commonWords: RegExp;
}

/** Ingredients that recipes ask for by variant. */
const RECIPE_INGREDIENT_VARIANT_RULES: readonly IngredientVariantRule[] = [
  {
    // Flavoured Yoghurt
    ingredientId: "ING-002005",
    defaultLabel: "Vanilla",
    defaultDisplayName: "Vanilla Yoghurt",
    genericNames: ["flavoured yoghurt", "flavored yoghurt", "fruit yoghurt"],
    commonWords: /(?:\b(?:flavoured|flavored|fruit) )?\byog(?:h?urt|hourt)$/i,
  },
];

type Variant = Required<Pick<RecipeIngredient, "displayName" | "variantLabel" | "variantSource">>;

/** The variant that a name asks for; nothing for an ingredient without variants. */
export function readIngredientVariant(name: string, ingredientId: string | undefined): Variant | undefined {
  const rule = RECIPE_INGREDIENT_VARIANT_RULES.find((candidate) => candidate.ingredientId === ingredientId);
  if (!rule) return undefined;
  if (rule.genericNames.includes(normalizeConnectedMilKey(name))) {
    return { displayName: rule.defaultDisplayName, variantLabel: rule.defaultLabel, variantSource: "default" };
  }
  const variantLabel = name.replace(rule.commonWords, "").trim();
  return variantLabel === "" ? undefined : { displayName: name, variantLabel, variantSource: "explicit" };
}
