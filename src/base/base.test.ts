import { expect, test } from "vitest";
import { fingerprintCanonicalValue } from "./fingerprint";
import { stableHashId } from "./hash";
import { stringifyCanonicalJson } from "./json";
import { compareCodeUnits } from "./order";
import { pluralOf } from "./text";

test("canonical JSON sorts members at every depth and drops those without a value", () => {
  expect(stringifyCanonicalJson({ b: [{ z: 1, y: undefined }], a: null, 10: 1, 9: 1 })).toBe(
    '{"9":1,"10":1,"a":null,"b":[{"z":1}]}',
  );
  const hostile = JSON.parse('{"z":1,"__proto__":{"x":1}}');
  expect(stringifyCanonicalJson(hostile)).toBe('{"__proto__":{"x":1},"z":1}');
});

test("fingerprints hash whole UTF-16 units, so that every device agrees", () => {
  expect(fingerprintCanonicalValue("abc")).toBe("fnv1a-b6413aeb");
  expect(fingerprintCanonicalValue("é")).toBe("fnv1a-507809f2");
});

test("stable ids hash the parts as built", () => {
  expect(stableHashId("x", [])).toBe("x-4f53cda18c2baa0c0354bb5f9a3ecbe5ed12ab4d8e11ba873c2f11161202b945");
  expect(stableHashId("x", [{ b: 1, a: 2 }])).not.toBe(stableHashId("x", [{ a: 2, b: 1 }]));
});

test("ids are ordered by code units, whatever the device's language", () => {
  expect(["aa", "z", "Z", "å"].sort(compareCodeUnits)).toEqual(["Z", "aa", "z", "å"]);
});

test.each([
  ["loaf", "loaves"],
  ["box", "boxes"],
  ["bunch", "bunches"],
  ["bag", "bags"],
  ["tray", "trays"],
  ["patty", "patties"],
  ["Eggs", "Eggs"],
])("two of a %s are %s", (one, many) => {
  expect(pluralOf(one)).toBe(many);
});
