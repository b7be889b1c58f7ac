import { toPlainWords } from "../../base/text";
import { tidyIngredientNote } from "../textForms";
import { cleanDescriptorWord, lettersKey, PARSER_DESCRIPTOR_WORDS } from "./descriptorWords";

/** The note pieces tidied, without empty ones and repeats. */
export function dedupeNotes(notes: readonly string[]): string[] {
  const seen = new Set([""]);
  return notes.map(tidyIngredientNote).filter((note) => {
    const key = toPlainWords(note);
    return !seen.has(key) && seen.add(key);
  });
}

const PREPARATION_ADVERBS = new Set("coarsely finely freshly fully lightly roughly thickly thinly".split(" "));
const PREPARATION_PARTICIPLES = new Set(
  `blitzed chopped cooked crumbled crushed cubed diced flaked grated ground halved julienned mashed minced packed peeled pitted
  pureed quartered seeded shredded sliced squeezed torn trimmed washed cleaned`.split(/\s+/),
);
const isAdverb = (text = "") => PREPARATION_ADVERBS.has(lettersKey(text)) && !text.includes(" ");
const isParticiple = (text = "") => PREPARATION_PARTICIPLES.has(lettersKey(text)) && !text.includes(" ");

/** The text under which an ingredient keeps its notes. */
export function formatIngredientNotes(notes: readonly string[]): string {
  const pieces = notes.flatMap(splitGarnishAlternative).map(withoutTools).flatMap(splitDescriptorNote);
  return pairPreparationNotes(dedupeNotes(pieces)).join(", ");
}

function splitGarnishAlternative(note: string): string[] {
  const [, alternative] = /^(alternative: .+) for garnish\W*$/i.exec(note) ?? [];
  return alternative ? [alternative, "for garnish"] : [note];
}

const BLENDERS = "(?:immersion blender|blender|food processor)";
const BLENDED_BY = new RegExp(
  `(\\b(?:crushed|chopped|mixed|blended) )?with your hands? or an? ${BLENDERS}|using an? ${BLENDERS}`,
  "gi",
);

function withoutTools(note: string): string {
  return /blender|processor/i.test(note) ? tidyIngredientNote(note.replace(BLENDED_BY, "$1")) : note;
}

/** A piece made of descriptors alone becomes a piece for each, but "finely chopped" stays together. */
function splitDescriptorNote(note: string): string[] {
  const words = note.split(" ").filter((word) => lettersKey(word) !== "");
  // «About 6» thighs weigh 1 kg.
  if (/^(?:about|approximately|around|roughly) \d+$/i.test(note)) return [note];
  if (!words.every((word) => PARSER_DESCRIPTOR_WORDS.has(lettersKey(word)))) return [note];
  const descriptors = words.map(cleanDescriptorWord);
  const [first, second, ...others] = descriptors;
  return isAdverb(first) && isParticiple(second) ? [`${first} ${second}`, ...others] : descriptors;
}

/** Joins an adverb and the preparation beside it, in whichever order they came. */
export function pairPreparationNotes(notes: readonly string[]): string[] {
  const paired: string[] = [];
  for (let at = 0; at < notes.length; at += 1) {
    const [current = "", next, afterNext] = notes.slice(at, at + 3);
    if (isAdverb(current) && isParticiple(next)) paired.push(`${current} ${next}`.toLowerCase());
    else if (isParticiple(current) && isAdverb(next) && !isParticiple(afterNext)) {
      paired.push(`${next} ${current}`.toLowerCase());
    } else {
      if (current) paired.push(current);
      continue;
    }
    at += 1;
  }
  return paired;
}
