import { repairImportedText } from "../../base/textRepair";

/**
 * The comparable form of an ingredient text: lower-case words of a to z and 0 to 9 with single spaces between them,
 * without accents and apostrophes, in one spelling of chilli and yoghurt. Texts and catalogue meet by it alone.
 */
export function normalizeConnectedMilKey(text: string | null | undefined): string {
  const lowerCase = text?.toLowerCase() ?? "";
  if (NEEDS_CARE.test(lowerCase)) return readKey(text);
  return NO_PLAIN_WORDS.test(lowerCase) ? (lowerCase.match(/[a-z0-9]+/g) ?? []).join(" ") : lowerCase;
}

/** Most texts are keys but for their letter case and punctuation. */
const NEEDS_CARE = /[&'`\u0080-\uffff]|yogurt|chil/;
const NO_PLAIN_WORDS = /[^a-z0-9 ]|^ | $| {2}/;

function readKey(text: string | null | undefined): string {
  const plain = repairImportedText(text)
    .toLowerCase()
    .replace(/\byogurt\b/g, "yoghurt")
    .replace(/['`]/g, "")
    .normalize("NFKD")
    .replace(/[\u0300-\u036f]/g, "")
    .replaceAll("&", " and ");
  return (plain.match(/[a-z0-9]+/g) ?? []).map(unifyChilli).join(" ");
}

/** The key with every word in a singular form. It only serves comparison: cookies become "cooky". */
export function toConnectedMilInflectionKey(text: string | null | undefined): string {
  return singularizeConnectedMilKey(normalizeConnectedMilKey(text));
}

export function singularizeConnectedMilKey(key: string): string {
  // A word without an "s" at its end is no plural, and only one other word has more than one spelling.
  if (!/s(?: |$)|chil/.test(key)) return key;
  return key.split(" ").map(singularizeConnectedMilWord).join(" ");
}

const IRREGULAR_PLURALS = new Map([
  ["halves", "half"],
  ["knives", "knife"],
  ["leaves", "leaf"],
  ["loaves", "loaf"],
  ["potatoes", "potato"],
  ["tomatoes", "tomato"],
]);

/** The first ending that a word has decides what it loses; a word no longer than `longerThan` tries the next one. */
const PLURAL_ENDINGS = [
  { ending: /(?:^(?:cassis|haggis|manis)|us|ss)$/, longerThan: 0, drop: 0, add: "" },
  { ending: /ies$/, longerThan: 4, drop: 3, add: "y" },
  { ending: /(?:ch|sh|ss|x|z|o)es$/, longerThan: 4, drop: 2, add: "" },
  { ending: /s$/, longerThan: 3, drop: 1, add: "" },
];

/** The singular of one lower-case word, by rules that every part of the system shares. */
export function singularizeConnectedMilWord(word: string): string {
  const spelled = unifyChilli(word);
  if (!spelled.endsWith("s")) return spelled;
  const irregular = IRREGULAR_PLURALS.get(spelled);
  if (irregular) return irregular;
  const rule = PLURAL_ENDINGS.find(({ ending, longerThan }) => spelled.length > longerThan && ending.test(spelled));
  return rule ? spelled.slice(0, spelled.length - rule.drop) + rule.add : spelled;
}

const CHILLI_SPELLINGS = new Set(
  "chilli chili chile chille chillie chilly chily chillis chilis chiles chilles chillies chilies chilys".split(" "),
);

function unifyChilli(word: string): string {
  return CHILLI_SPELLINGS.has(word) ? "chilli" : word;
}
