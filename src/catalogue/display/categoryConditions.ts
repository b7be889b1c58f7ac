/** An item's texts, trimmed and in lower case; the subcategory also as it was written. */
export interface ItemTexts {
  readonly name: string;
  readonly category: string;
  readonly subCategory: string;
  readonly writtenSubCategory: string;
}

export type Condition = (item: ItemTexts) => boolean;
export type Row = readonly [outcome: string, fits: Condition];

// Words are looked for inside a text, so "rice" is also found in "brown rice flour".
const holds = (text: string, words: readonly string[]) => words.some((word) => text.includes(word));
export const nameHas =
  (...words: string[]): Condition =>
  ({ name }) =>
    holds(name, words);
export const subHas =
  (...words: string[]): Condition =>
  ({ subCategory }) =>
    holds(subCategory, words);
export const nameOrSubHas =
  (...words: string[]): Condition =>
  ({ name, subCategory }) =>
    holds(name, words) || holds(subCategory, words);
export const subIs =
  (...texts: string[]): Condition =>
  ({ subCategory }) =>
    texts.includes(subCategory);
export const categoryIs =
  (text: string): Condition =>
  ({ category }) =>
    category === text;
export const either =
  (...conditions: Condition[]): Condition =>
  (item) =>
    conditions.some((fits) => fits(item));
export const both =
  (first: Condition, second: Condition): Condition =>
  (item) =>
    first(item) && second(item);
export const always: Condition = () => true;

/** Rows that count only for items of the one kind. */
export const within = (kind: Condition, rows: readonly Row[]): Row[] =>
  rows.map(([outcome, fits]) => [outcome, both(kind, fits)] as const);

export function findOutcome(rows: readonly Row[] | undefined, item: ItemTexts): string | undefined {
  return rows?.find(([, fits]) => fits(item))?.[0];
}

export interface DisplayCategory {
  readonly category: string;
  readonly subCategory: string;
}

export const place = (category: string, subCategory: string): DisplayCategory => ({ category, subCategory });
