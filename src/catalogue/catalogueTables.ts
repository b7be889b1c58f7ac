import { tables } from "./data/tables";
import { UNIT_TOKENS } from "./data/unitTokens";

// The shipped tables, each a list in shipped order that everyone shares and nobody changes. They are megabytes:
// nothing that the first page loads may import this module.
export const CONNECTED_MIL_INGREDIENTS = tables.ingredients;
export const CONNECTED_MIL_ALIASES = tables.aliases;
export const CONNECTED_MIL_CONFLICTS = tables.conflicts;
export const CONNECTED_MIL_UNIT_TOKENS = UNIT_TOKENS;
export const CONNECTED_MIL_PACKAGE_RULES = tables.packageRules;
export const CONNECTED_MIL_CUP_SPOON_WEIGHTS = tables.cupSpoonWeights;
export const CONNECTED_MIL_DEFAULT_WEIGHTS = tables.defaultWeights;
export const CONNECTED_MIL_PANTRY_CATALOG = tables.pantryCatalog;
