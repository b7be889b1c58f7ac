import type {
  ConnectedMilAlias,
  ConnectedMilConflict,
  ConnectedMilCupSpoonWeight,
  ConnectedMilDefaultWeight,
  ConnectedMilIngredient,
  ConnectedMilPackageRule,
  ConnectedMilPantryCatalogItem,
  ConnectedMilUnitToken,
} from "./catalogueData";
import aliases from "./data/generated/aliases.generated.json";
import conflicts from "./data/generated/conflicts.generated.json";
import cupSpoonWeights from "./data/generated/cupSpoonWeights.generated.json";
import defaultWeights from "./data/generated/defaultWeights.generated.json";
import ingredients from "./data/generated/ingredients.generated.json";
import packageRules from "./data/generated/packageRules.generated.json";
import templates from "./data/generated/templates.generated.json";
import unitTokens from "./data/generated/unitTokens.generated.json";

// The shipped tables, each a list in shipped order that everyone shares and nobody changes. They are megabytes:
// nothing that the first page loads may import this module.
export const CONNECTED_MIL_INGREDIENTS = ingredients as readonly ConnectedMilIngredient[];
export const CONNECTED_MIL_ALIASES = aliases as readonly ConnectedMilAlias[];
export const CONNECTED_MIL_CONFLICTS = conflicts as readonly ConnectedMilConflict[];
export const CONNECTED_MIL_UNIT_TOKENS = unitTokens as readonly ConnectedMilUnitToken[];
export const CONNECTED_MIL_PACKAGE_RULES = packageRules as readonly ConnectedMilPackageRule[];
export const CONNECTED_MIL_CUP_SPOON_WEIGHTS = cupSpoonWeights as readonly ConnectedMilCupSpoonWeight[];
export const CONNECTED_MIL_DEFAULT_WEIGHTS = defaultWeights as readonly ConnectedMilDefaultWeight[];
export const CONNECTED_MIL_PANTRY_CATALOG = templates as readonly ConnectedMilPantryCatalogItem[];
