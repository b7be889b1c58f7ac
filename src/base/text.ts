/** A text as its plain words: lower case, with one space for every run of characters other than a to z and 0 to 9. */
export function toPlainWords(text: string): string {
  return text
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, " ")
    .trim();
}
