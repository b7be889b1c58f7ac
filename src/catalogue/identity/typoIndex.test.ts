import { expect, test } from "vitest";
import { groupBy } from "../../base/groups";
import { getCatalogueIndex } from "./catalogueIndex";
import { INGREDIENT_DESCRIPTOR_WORDS } from "./ingredientWords";
import { singularizeConnectedMilKey, singularizeConnectedMilWord } from "./keys";
import { findNamesWithOneTypo, isLikelyMisspelling, isSingleEditTypo } from "./typoIndex";

test.each([
  ["onion", "onoin", true],
  ["onion", "onin", true],
  ["onion", "onions", true],
  ["onion", "union", true],
  ["onion", "onion", false],
  ["onion", "noino", false],
  ["onion", "unions", false],
  ["onion", "on", false],
  ["abcd", "badc", false],
  ["tea", "te", false],
])("%s and %s are one slip apart: %s", (a, b, expected) => {
  expect([isSingleEditTypo(a, b), isSingleEditTypo(b, a)]).toEqual([expected, expected]);
});

test("the index finds every name that comparing with all of them would", () => {
  const { idByInflectionKey, inflectionCollisions, getTypos } = getCatalogueIndex();
  const names = Array.from(idByInflectionKey, ([key, id]) => ({ words: key.split(" "), id }));
  const namesByLength = groupBy(names, ({ words }) => words.length);
  const known = new Set([...idByInflectionKey.keys(), ...inflectionCollisions.map(({ key }) => key)]);

  /** The rules written out, for one pair of a name and a phrase of as many words. */
  function isMisspelled(words: readonly string[], phrase: readonly string[]): boolean {
    const at = words.findIndex((word, index) => word !== phrase[index]);
    if (at < 0 || words.some((word, index) => index > at && word !== phrase[index])) return false;
    const [word, written] = [words[at]!, phrase[at]!];
    return (
      isLikelyMisspelling(written, word) &&
      words.join("").length - word.length >= 4 &&
      !known.has(singularizeConnectedMilWord(written)) &&
      !INGREDIENT_DESCRIPTOR_WORDS.has(written) &&
      !known.has(singularizeConnectedMilKey(phrase.join(" ")))
    );
  }

  const longNames = names.filter(({ words }) => words.length > 1);
  const step = Math.ceil(longNames.length / 60);
  const phrases = longNames
    .filter((_name, at) => at % step === 0)
    .flatMap(({ words }) =>
      words.flatMap((word, at) => [
        words.with(at, word.slice(1)),
        words.with(at, `${word}s`),
        words.with(at, `${word.slice(0, -2)}${word.at(-1)}${word.at(-2)}`),
        words.with(at, "sauce"),
      ]),
    );
  const expected = phrases.map((phrase) => {
    const alike = namesByLength.get(phrase.length)!.filter(({ words }) => isMisspelled(words, phrase));
    return new Set(alike.map(({ id }) => id));
  });
  expect(expected.filter((ids) => ids.size > 0).length).toBeGreaterThan(60);
  expect(phrases.map((phrase) => new Set(findNamesWithOneTypo(phrase, getTypos())))).toEqual(expected);
});
