import { expect, test } from "vitest";
import { getCatalogueIndex } from "./catalogueIndex";
import { INGREDIENT_DESCRIPTOR_WORDS } from "./ingredientWords";
import { singularizeConnectedMilKey, singularizeConnectedMilWord } from "./keys";
import { findNamesWithOneTypo, isSingleEditTypo } from "./typoIndex";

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
  const longNames = names.filter(({ words }) => words.length > 1);
  const known = new Set([...idByInflectionKey.keys(), ...inflectionCollisions.map(({ key }) => key)]);
  const step = Math.ceil(longNames.length / 30);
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
  const found = phrases.map((phrase) => new Set(findNamesWithOneTypo(phrase, getTypos())));
  const expected = phrases.map((phrase) => {
    const alike = names.filter(({ words }) => {
      const different = words.flatMap((word, at) => (word === phrase[at] ? [] : [at]));
      if (words.length !== phrase.length || different.length !== 1) return false;
      const [word, written] = [words[different[0]!]!, phrase[different[0]!]!];
      const isShort = Math.min(word.length, written.length) === 3;
      const sharedLetters = words.join("").length - word.length;
      return (
        sharedLetters >= 4 &&
        !known.has(singularizeConnectedMilWord(written)) &&
        !INGREDIENT_DESCRIPTOR_WORDS.has(written) &&
        !known.has(singularizeConnectedMilKey(phrase.join(" "))) &&
        isSingleEditTypo(word, written) &&
        (!isShort || (word.length === written.length && word.slice(0, 2) === written.slice(0, 2)))
      );
    });
    return new Set(alike.map(({ id }) => id));
  });
  expect(expected.filter((ids) => ids.size > 0).length).toBeGreaterThan(30);
  expect(found).toEqual(expected);
});
