/**
 * The rules that read one ingredient line, in three groups for three stages of its clean-up. The order inside each
 * group is part of the behaviour: a line that two rules could read is read by the earlier one.
 */
export { FINAL_TEXT_RULES, NAME_TEXT_RULES } from "./finalTextRules";
export { firstResult, impliesEachUnit, type LineReading, type LineRule, looksLikeIngredientName } from "./lineReading";
export { MAIN_TEXT_RULES } from "./mainTextRules";
