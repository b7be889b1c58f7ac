/*
 * Checks that replacing several texts in a store with little room either succeeds in full or
 * leaves the old texts. `openFullStore` starts with values of 10, 50 and 20 characters.
 */
import { expect, test } from "vitest";
import { installDeviceStore } from "../testing/deviceStore";
import { replaceStoredTexts } from "./storedValues";

const read = (store: Storage) => ["grows", "shrinks", "goes"].map((key) => store.getItem(key)?.length);

function openFullStore(): Storage {
  const store = installDeviceStore(100);
  store.setItem("grows", "x".repeat(10));
  store.setItem("shrinks", "x".repeat(50));
  store.setItem("goes", "x".repeat(20));
  return store;
}

test("other data that fits in the end fits on the way, whatever comes first", () => {
  const store = openFullStore();
  // The new values need 70 + 10 = 80 characters, but writing "grows" first would take 70 + 50 + 20
  // = 140 on the way.
  replaceStoredTexts(
    new Map([
      ["grows", "y".repeat(70)],
      ["shrinks", "y".repeat(10)],
      ["goes", null],
    ]),
  );
  expect(read(store)).toEqual([70, 10, undefined]);
});

test("other data that doesn't fit changes nothing", () => {
  const store = openFullStore();
  const tooMuch = new Map([
    ["grows", "y".repeat(90)],
    ["shrinks", "y".repeat(10)],
    ["goes", null],
  ]);
  expect(() => replaceStoredTexts(tooMuch)).toThrow();
  // Neither the shorter text nor the removal may remain after the failure.
  expect(read(store)).toEqual([10, 50, 20]);
});
