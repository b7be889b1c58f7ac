/** The letters beside a long list of names, and where each of them leads. */
export const LETTERS: readonly string[] = [..."ABCDEFGHIJKLMNOPQRSTUVWXYZ"];

interface Named {
  readonly name: string;
}

/** The letter under which a name stands: "éclair" stands under E. */
export function initialOf({ name }: Named): string {
  return name.trim().normalize("NFD").charAt(0).toUpperCase();
}

/** The first name at or after a letter; after the last one, that one. Digits come before A. */
export function findLetterPosition(names: readonly Named[], letter: string): number {
  const position = names.findIndex((named) => initialOf(named) >= letter);
  return position < 0 ? names.length - 1 : position;
}

/** The letter at a part of the whole list, from 0 at its start to 1 at its end. */
export function letterAt(names: readonly Named[], fraction: number): string {
  const named = names[Math.round(fraction * (names.length - 1))];
  return named ? initialOf(named) : "";
}
