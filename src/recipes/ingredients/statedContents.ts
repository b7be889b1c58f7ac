import type { ConnectedMilIngredient } from "../../catalogue/catalogueData";
import { readFreeFrom } from "../../catalogue/identity/freeFrom";
import { toConnectedMilInflectionKey } from "../../catalogue/identity/keys";
import { readTellingWords } from "../../catalogue/identity/tellingWords";
import { expandIngredientLine } from "../../parsing/compoundLines";
import { getRowLine } from "./ingredientRow";
import { isUnwantedGrain, listFoodsInWords, type ToldRow } from "./otherNames";

const BRACKETS = /\(([^()]*)\)/g;
/** «(or margarine, ghee)», «may contain peanuts, nuts» */
const NOT_IN_IT = /^\s*(?:and\/)?or\b.*$|\b(?:alternative|may contain)\b.*$/i;
/** «Honey, syrup or sugar», but not «rice, peanuts, limes halved or quartered» */
const CHOICE = /(?:,(?:(?!\b(?:and|in|with)\b)[^,;])+)*,? or\b([^,;]*)/gi;
/** Clauses that speak of what isn't in it, or of something else than its contents. */
const NO_CONTENTS =
  /^(?:instead|not|may|for|to|from|like|as|about|use|substitute|swap)\b|\b(?:size|sized|traces?|weight)\b/i;
/** What «the fish» is, another row says. */
const OF_ANOTHER_ROW = /\b(?:in|with) the\b[^,;&]*/gi;
/** «100 g sugar and 20 g for the caramel», «cut into noodles» */
const NO_MORE_CONTENTS = /\b(?:for|to|instead|like|(?<!such )as|(?:cut|spirali[sz]ed) (?:[a-z]+ )*into)\b.*$/i;

/** What a line says of other food in its own: «satay sauce (contains peanuts)», «egg, beaten with 1 tbsp milk» */
export function listStatedContents(row: ToldRow): readonly ConnectedMilIngredient[] {
  const line = getRowLine(row);
  const foods = line ? readContents(row, line) : [];
  // A line of several foods has a row for each, which may be gone by now. What was typed has no line.
  const isOwn = foods.length > 0 ? expandIngredientLine(line).length === 1 : line !== "";
  return isOwn ? foods : readContents(row, [row.name, row.notes].filter(Boolean).join(", "));
}

function readContents(row: ToldRow, line: string): readonly ConnectedMilIngredient[] {
  const brackets = Array.from(line.matchAll(BRACKETS), ([, text = ""]) => text.replace(NOT_IN_IT, ""));
  const open = line
    .replace(BRACKETS, " ")
    .replace(NOT_IN_IT, "")
    .replace(OF_ANOTHER_ROW, " ")
    .replace(CHOICE, (all, last: string) => (listFoodsInWords(last).length > 0 ? " " : all));
  const [itself = "", ...beside] = (readFreeFrom(open)?.rest ?? open).split(/[,;&]|\b(?:and|in|with)\b/i);
  const clauses = [...brackets.flatMap((text) => text.split(/[,;]/)), ...beside]
    .map((clause) => clause.trim())
    .filter((clause) => !NO_CONTENTS.test(clause));
  return [
    ...listUntold(row, itself.replace(NO_MORE_CONTENTS, ""), open.split(/[,;]/, 1)[0]!),
    ...clauses.flatMap((clause) => listFoodsInWords(clause.replace(NO_MORE_CONTENTS, ""))),
  ];
}

/** «Breaded mushrooms» are mushrooms by name. Whoever gave the row another name has said what it is. */
function listUntold(row: ToldRow, words: string, wording: string): readonly ConnectedMilIngredient[] {
  if (row.userEditedIdentity && !row.milIdentityConfirmedByUser) return [];
  const own = ` ${toConnectedMilInflectionKey(row.name)} `;
  const untold = readTellingWords(words).told.flatMap(({ name, food }) => (own.includes(` ${name} `) ? [] : food));
  return untold.filter((food) => !isUnwantedGrain(`${row.name} ${wording}`, food));
}
