import { toConnectedMilInflectionKey } from "../../catalogue/identity/keys";
import { canonicalUnitText } from "../../catalogue/units/unitRegistry";
import { remembered } from "../memory";
import { formatInchSize, formatQuantityText } from "../quantity";
import { matchIngredient, resolveIngredient } from "../text/catalogueNames";
import { LENGTH_UNIT, NUMBER, PIECE, phrase, QUANTITY } from "../text/grammar";
import { cleanNameText, tidyIngredientNote } from "../textForms";
import { extractIngredientQualifiers, splitIngredientDescriptors } from "./descriptors";
import { descriptorWordsOf, isDescriptorOnlyText, lettersKey, PARSER_DESCRIPTOR_WORDS, TASTE } from "./descriptorWords";
import { findIngredientInNotes, replaceNote, wordsOutside } from "./ingredientInNotes";
import { type NameStep, rename } from "./nameDraft";
import { dedupeNotes } from "./notes";

/** Steps for names that name nothing by themselves: the ingredient stands in the notes. */

/** The catalogue's name of a text that is that name and no alias, in the singular or the plural. */
export const resolveExactName = remembered((text: string): string | undefined => {
  const name = resolveIngredient(text)?.ingredientName;
  return name !== undefined && toConnectedMilInflectionKey(name) === toConnectedMilInflectionKey(text)
    ? name
    : undefined;
});

/** «plus more» is what is left of a name when everything else was taken for notes. */
export const repairPlusMore: NameStep = (draft) => {
  if (!/^plus more$/i.test(draft.name)) return draft;
  const text = cleanNameText(tidyIngredientNote(draft.notes.join(" ")).replace(/\b(?:for|serving)\b/gi, " "));
  const { name, notes } = extractIngredientQualifiers(text, []);
  return name === "" || isDescriptorOnlyText(name)
    ? draft
    : { ...draft, name, notes: [...notes, "plus more for serving"] };
};

const DIMENSION = `(?<![\\d/])${NUMBER}[- ]?${LENGTH_UNIT}`;
const DIMENSIONS = new RegExp(DIMENSION, "gi");
const COUNTED_PIECE = phrase`^(${QUANTITY}) (${PIECE})$`;
const STATE =
  /\b(?:smoked|roasted|toasted|dried|cured|pickled|fermented|fried|grilled|charred|candied|dehydrated|rehydrated|soaked)\b/i;

/** «chicken, breast» is chicken breast. */
export const joinNamedNote: NameStep = (draft) => {
  for (const [at, note] of draft.notes.entries()) {
    const joined = TASTE.test(note) ? undefined : resolveIngredient(`${draft.name} ${tidyIngredientNote(note)}`);
    if (joined) return { ...draft, name: joined.ingredientName, notes: draft.notes.filter((_, index) => index !== at) };
  }
  return draft;
};

const KEPT = /^(?:canned|dried|frozen|pickled|smoked|tinned|whole)$/i;

/** «Paprika (smoked)» and «salmon, smoked» are food of their own, where the catalogue has it. */
export const nameKeptForm: NameStep = (draft) => {
  const plain = draft.notes.some((note) => KEPT.test(note)) ? resolveIngredient(draft.name) : undefined;
  const at = plain ? draft.notes.findIndex((note) => KEPT.test(note)) : -1;
  const kept = at < 0 ? undefined : resolveIngredient(`${draft.notes[at]} ${draft.name}`);
  return kept && kept.ingredientId !== plain!.ingredientId
    ? { ...draft, name: kept.ingredientName, notes: draft.notes.toSpliced(at, 1) }
    : draft;
};

/** A name that only describes takes the ingredient from the notes: "smoked" and "paprika" are Smoked Paprika. */
export const repairDescriptorName: NameStep = (draft) => {
  const [, count = "", piece = ""] = COUNTED_PIECE.exec(draft.name) ?? [];
  const withoutSizes = draft.name.replace(DIMENSIONS, "").trim();
  const isPlaceholder =
    /^(?:of|for|with)$/i.test(draft.name) ||
    count !== "" ||
    (withoutSizes !== "" && isDescriptorOnlyText(withoutSizes));
  if (!isPlaceholder && !STATE.test(draft.name)) return draft;
  // "Dried porcini" is food of its own; only a name the catalogue can't place looks further.
  const namesFood = (word: string) => !isDescriptorOnlyText(word) && resolveIngredient(word) !== undefined;
  if (!isPlaceholder && (matchIngredient(draft.name) || draft.name.split(" ").some(namesFood))) return draft;
  const found = findIngredientInNotes(draft.notes, { requireMilIdentity: !isPlaceholder });
  if (!found) return draft;
  const notes = replaceNote(draft.notes, found);
  if (!isPlaceholder) {
    const joined = resolveIngredient(`${draft.name} ${found.name}`);
    return joined
      ? { ...draft, name: joined.ingredientName, notes }
      : { ...draft, name: found.name, notes: [draft.name.toLowerCase(), ...notes] };
  }
  const describes = draft.name.split(" ").every((word) => PARSER_DESCRIPTOR_WORDS.has(lettersKey(word)));
  const combined = describes ? resolveIngredient(`${draft.name} ${withoutLeadingDescriptors(found.name)}`) : undefined;
  return {
    ...draft,
    name: combined?.ingredientName ?? found.name,
    notes: dedupeNotes([
      ...(combined ? [] : descriptorWordsOf(draft.name)),
      count && `source count: ${formatQuantityText(count)} ${canonicalUnitText(piece)}`,
      ...(draft.name.match(DIMENSIONS) ?? []).map(formatInchSize),
      ...notes,
    ]),
  };
};

function withoutLeadingDescriptors(name: string): string {
  const all = name.split(" ");
  const first = all.findIndex((word, at) => at === all.length - 1 || !PARSER_DESCRIPTOR_WORDS.has(lettersKey(word)));
  return all.slice(first).join(" ");
}

/** «from the garden» beside a note that names the herb. */
export const repairFromName: NameStep = (draft) => {
  const [, source] = /^from (.+)$/i.exec(draft.name) ?? [];
  const found = source ? findIngredientInNotes(draft.notes) : undefined;
  if (!source || !found) return draft;
  return rename({ ...draft, notes: replaceNote(draft.notes, found) }, found.name, `from ${source.toLowerCase()}`);
};

/** A name of descriptors alone that the steps before could not complete takes the first ingredient its notes name. */
export const takeNameFromNote: NameStep = (draft) => {
  if (!isDescriptorOnlyText(draft.name)) return draft;
  for (const [at, note] of draft.notes.entries()) {
    const match = matchIngredient(note);
    const split = splitIngredientDescriptors(note);
    const ingredient = match?.identity ?? resolveIngredient(split.name) ?? matchIngredient(split.name)?.identity;
    if (!ingredient) continue;
    const rest = match ? wordsOutside(match).join(" ") : withoutPhrase(note, ingredient.ingredientName);
    const notes = [
      draft.name.toLowerCase(),
      ...draft.notes.slice(0, at),
      ...split.descriptors,
      rest,
      ...draft.notes.slice(at + 1),
    ];
    return { ...draft, name: ingredient.ingredientName, notes: dedupeNotes(notes) };
  }
  return draft;
};

function withoutPhrase(text: string, name: string): string {
  const at = text.toLowerCase().indexOf(name.toLowerCase());
  return at < 0 ? text : `${text.slice(0, at)} ${text.slice(at + name.length)}`;
}
