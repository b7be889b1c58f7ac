import { resolveIngredient } from "./catalogueNames";
import { type CompoundRule, keepIngredients, rowOf } from "./compoundReading";
import { singularizeIngredientWord } from "./descriptorWords";
import { NUMBER, PIECE, phrase, QUANTITY, SIZE } from "./grammar";
import { parseIngredientLine } from "./ingredientLine";
import { finalizeParsedIngredient } from "./ingredientName";
import { hasLeadingQuantityOrUnitEvidence } from "./lineDetectors";
import { extractParentheticalGroups, formatBracketNote } from "./noteSplitting";
import { formatIngredientNotes } from "./notes";
import { canonicalUnitText, formatQuantityText, parseQuantity, replaceLeadingNumberWords } from "./quantity";
import { cleanNameText, toNameTitleCase } from "./textForms";

/** Rules for lines that use a part of something counted. */

const COUNT = `(${QUANTITY}|half an?|an?|one|two|three|four|five|six|seven|eight|nine|ten)`;
const PART_OF_PRODUCE = phrase`^(?:(${QUANTITY}) )?(?:the )?(skin|peel|pulp|flesh|rind) of (?:the )?${COUNT} ((?:${SIZE} )*)(.+?)\.?$`;
const ZEST_AND_JUICE = phrase`^(?:both )?(?:the )?((?:(?:finely )?grated )?(?:zest|rind|peel) and juice|juice and (?:(?:finely )?grated )?(?:zest|rind|peel)) (?:(?:of|from) (?:the )?)?${COUNT} ((?:(?:${SIZE}|fresh|ripe|juicy) )*)((?:lemon|lime|orange|grapefruit)s?)\.?$`;

const countOf = (text: string) => parseQuantity(replaceLeadingNumberWords(text));

/** «peel of 1 orange» needs an orange. */
export const readPartOfProduce: CompoundRule = (reading) => {
  if (!reading.text.includes(" of ")) return undefined;
  const { textWithoutParentheticals: text, groups } = extractParentheticalGroups(reading.text);
  const [, leading, part = "", count = "", sizes = "", fruit = ""] = PART_OF_PRODUCE.exec(text) ?? [];
  const ingredient = resolveIngredient(cleanNameText(fruit));
  const quantity = leading ? parseQuantity(leading) : countOf(count);
  if (!ingredient || typeof quantity !== "number" || quantity <= 0) return undefined;
  const notes = [
    part.toLowerCase(),
    sizes.trim().toLowerCase(),
    leading ? `source whole count: ${countOf(count)}` : "",
    ...groups.map(formatBracketNote),
  ];
  return [
    finalizeParsedIngredient(rowOf(reading, { name: ingredient.ingredientName, quantity, notes: notes.join("; ") })),
  ];
};

/** «zest and juice of 2 lemons» needs two lemons. */
export const readZestAndJuice: CompoundRule = (reading) => {
  if (!/juice/i.test(reading.text)) return undefined;
  const { textWithoutParentheticals: text, groups } = extractParentheticalGroups(reading.text);
  const [, parts = "", count = "", sizes = "", fruitWord = ""] = ZEST_AND_JUICE.exec(text) ?? [];
  const quantity = countOf(count);
  if (parts === "" || typeof quantity !== "number" || quantity <= 0) return undefined;
  const fruit = singularizeIngredientWord(fruitWord.toLowerCase());
  const row = rowOf(reading, {
    name: resolveIngredient(fruit)?.ingredientName ?? toNameTitleCase(fruit),
    quantity,
    notes: [parts.toLowerCase(), sizes.trim().toLowerCase(), ...groups.map(formatBracketNote)].join("; "),
  });
  return keepIngredients(reading.line, [finalizeParsedIngredient(row)]);
};

const COUNTED_PIECE = phrase`^(${NUMBER}) (${PIECE})$`;

/** «1 cup celery (2 stalks)» */
export const readBracketedCount: CompoundRule = (reading) => {
  if (!reading.text.includes("(")) return undefined;
  const { textWithoutParentheticals: text, groups } = extractParentheticalGroups(reading.text);
  const [, count, piece = ""] = groups.map((group) => COUNTED_PIECE.exec(group)).find(Boolean) ?? [];
  if (!count || !hasLeadingQuantityOrUnitEvidence(text)) return undefined;
  const parsed = parseIngredientLine(text);
  if (!resolveIngredient(parsed.name)) return undefined;
  const notes = [parsed.notes, `source count: ${formatQuantityText(count)} ${canonicalUnitText(piece)}`];
  return [{ ...parsed, notes: formatIngredientNotes(notes), sourceIngredientLine: reading.line }];
};
