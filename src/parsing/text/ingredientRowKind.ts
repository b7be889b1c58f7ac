import { toPlainWords } from "../../base/text";
import { buildMeasurementUnitAliasPattern } from "../../catalogue/units/unitRegistry";
import type { ParsedIngredient } from "../parsedRecords";
import { resolveIngredient } from "./catalogueNames";
import { NUMBER, phrase, words } from "./grammar";
import {
  BAKING_COMPONENT_WORDS,
  BANTER_PHRASES,
  CONTEXT_PHRASES,
  EQUIPMENT_WORDS,
  FUEL_WORDS,
  INGREDIENT_ROW_NOISE_PHRASES,
} from "./lineWords";

/** What a row of an ingredient list is about. */
type IngredientRowKind = "ingredient" | "optional_context" | "joke/context" | "equipment" | "fuel" | "unknown";

interface Row {
  readonly line: string;
  readonly lineKey: string;
  readonly nameKey: string;
  readonly parsed: Pick<ParsedIngredient, "name" | "quantity" | "unit"> | undefined;
}

/** Decides whether a line, alone or with the ingredient read from it, is an ingredient at all. */
export function classifyIngredientRowKind(line: string, parsed?: Row["parsed"]): IngredientRowKind {
  const row: Row = { line, lineKey: toPlainWords(line), nameKey: toPlainWords(parsed?.name ?? ""), parsed };
  return KIND_RULES.find(([, applies]) => applies(row))?.[0] ?? "unknown";
}

/** In order: the first rule that applies decides. */
const KIND_RULES: readonly (readonly [IngredientRowKind, (row: Row) => boolean])[] = [
  ["unknown", ({ lineKey }) => lineKey === ""],
  ["optional_context", isPageContext],
  ["joke/context", ({ line }) => BANTER.test(line)],
  ["equipment", ({ nameKey, lineKey }) => KITCHEN_TOOL.test(nameKey || lineKey)],
  ["equipment", (row) => namesOneOf(EQUIPMENT, row)],
  ["fuel", (row) => namesOneOf(FUEL, row)],
  ["ingredient", ({ nameKey, parsed }) => nameKey !== "" && (parsed?.unit !== "" || Number(parsed.quantity) > 0)],
  ["optional_context", ({ lineKey }) => CONTEXT.test(lineKey)],
  // As a row that was read it is what goes into a batter, with its gluten.
  ["joke/context", ({ lineKey, parsed }) => !parsed && /^beers?$/.test(lineKey)],
  ["ingredient", ({ nameKey }) => nameKey !== ""],
];

const BANTER = phrase`${words(...BANTER_PHRASES)}`;
const KITCHEN_TOOL = /\b(?:(?:deep ?fry ?)?thermometer|(?:barbecue|bbq) kit|(?:barbecue|bbq|kitchen) tongs?)\b/;
const CONTEXT = phrase`${words(...CONTEXT_PHRASES)}`;
const MASS_OR_VOLUME = `(?:${buildMeasurementUnitAliasPattern({ families: ["mass", "volume"] })})`;

interface WordList {
  readonly entries: ReadonlySet<string>;
  readonly inside: RegExp;
}
const wordListOf = (entries: readonly string[]): WordList => ({
  entries: new Set(entries),
  inside: phrase`${words(...entries)}`,
});
const EQUIPMENT = wordListOf(EQUIPMENT_WORDS);
const FUEL = wordListOf(FUEL_WORDS);
const TOOL_AT_END = phrase`${words(...EQUIPMENT_WORDS)}$`;

/** «Large heavy pot», but not «Pot of cream» */
export const endsWithTool = (name: string) => TOOL_AT_END.test(name);

/** A name must be such a thing itself; a line without a name need only mention one. */
function namesOneOf({ entries, inside }: WordList, { nameKey, lineKey }: Row): boolean {
  return nameKey === "" ? inside.test(lineKey) : entries.has(nameKey);
}

const ROW_NOISE = new Set(INGREDIENT_ROW_NOISE_PHRASES);
const NAME_NOISE: readonly RegExp[] = [
  phrase`^${NUMBER} ?${MASS_OR_VOLUME}$`,
  /^\d+ \d+ ?(?:g|grams?|mg|ml|c)$/,
  /^(?:added sugar|dietary exchange|mg|c|\d+ ?g)$/,
  /^(?:recipe )?by\b/,
  /^(?:optional )?add ?ins?$/,
  /^(?:cake batter$|(?:garnish(?:es)?|sides?) handful\b)/,
  /^(?:(?:base recipe|variation|recipe|day|or)$|(?:half moons|rounds)\b|\d{4} \d{4}\b)/,
  /^(?:seconds|seconds of|secondsvolume|volume) ?\d*$|^in this recipe$/,
  /^(?:choosing the|when and how to|how to serve|jump to nutrition)\b/,
  /^(?:\d+ to \d+$|(?:\d+ )?(?:months?|years?) ago\b|time \d|(?:serv(?:es?|ings?)|yield) \d)/,
  /\b(?:no ratings? yet|course|cuisine|prep time|cook time|total time|calories|keywords?)\b|minutes?total time/,
];
const LINE_NOISE = /^(?:\d+ ?(?:mg|c)|(?:recipe )?by\b.*|\d+ (?:hours?|minutes?) (?:hrs?|mins?))$/;
const BAKING_COMPONENT = phrase`(?:^| )(?:${BAKING_COMPONENT_WORDS.join("|")})$`;

function isPageContext({ lineKey, nameKey, parsed }: Row): boolean {
  return (
    ROW_NOISE.has(lineKey) ||
    ROW_NOISE.has(nameKey) ||
    LINE_NOISE.test(lineKey) ||
    NAME_NOISE.some((pattern) => pattern.test(nameKey)) ||
    (parsed !== undefined && parsed.unit !== "" && nameKey === toPlainWords(parsed.unit)) ||
    isComponentLabel({ lineKey, nameKey, parsed })
  );
}

/** «Crumb topping» as a whole line heads a part of a bake. «Royal icing» is bought. */
function isComponentLabel({ lineKey, nameKey, parsed }: Omit<Row, "line">): boolean {
  return (
    BAKING_COMPONENT.test(nameKey) &&
    resolveIngredient(lineKey) === undefined &&
    (lineKey === nameKey || lineKey === `optional ${nameKey}`) &&
    parsed?.unit === "" &&
    (parsed.quantity === "" || parsed.quantity === 1)
  );
}
