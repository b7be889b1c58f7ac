/** A text as its plain words: lower case, with one space for every run of characters other than a to z and 0 to 9. */
export function toPlainWords(text: string): string {
  return text
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, " ")
    .trim();
}

/** A text without blanks around it and with a single space between its words. */
export function collapseSpaces(text: string): string {
  // Most texts are in order already; looking is cheaper than writing them anew.
  return (/\s\s|[^\S ]/.test(text) ? text.replace(/\s+/g, " ") : text).trim();
}

/** A number with what it counts: "1 item", "3 items". */
export function countOf(count: number, one: string, many = `${one}s`): string {
  return `${count} ${count === 1 ? one : many}`;
}

/** Several of what people buy: boxes, loaves, bunches. What ends with an "s" is taken for several already. */
export function pluralOf(word: string): string {
  if (/s$/i.test(word)) return word;
  if (/(?:x|z|ch|sh)$/i.test(word)) return `${word}es`;
  if (/[^aeiou]y$/i.test(word)) return word.replace(/y$/i, "ies");
  return /(?:loa|lea|hal)f$/i.test(word) ? word.replace(/f$/i, "ves") : `${word}s`;
}

/** Remarks side by side, each once. */
export function joinDistinct(...texts: readonly string[]): string {
  return [...new Set(texts.map((text) => text.trim()).filter(Boolean))].join("; ");
}
