import { isSameValue } from "../base/sameValue";

/** The list with what can't be read, each once. It stays there as it stands, is named, and hides no other record. */
export function withOddRows(list: readonly unknown[], odd: readonly unknown[]): readonly unknown[] {
  const news = odd.filter((row, at) => ![...list, ...odd.slice(0, at)].some((known) => isSameValue(known, row)));
  return news.length > 0 ? [...list, ...news] : list;
}
