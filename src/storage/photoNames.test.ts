/*
 * Checks that photo names are found and changed at any depth of a record, and that the names found
 * are remembered for each record object. The fixture mixes one real photo name with values that
 * have to be passed over.
 */
import { expect, test, vi } from "vitest";
import { STORAGE_KEYS } from "./keys";
import { changePhotoNames, listPhotoNames, recordIdOf } from "./photoNames";

/**
 * The name is trimmed when it is listed, so this one is found as "pages".
 */
const SLIP = { id: "slip", shop: "Market", imageMediaId: " pages " };
const HISTORY = [{ id: "trip", name: "Saturday", tillSlips: [SLIP, { id: "other", imageMediaId: 4 }] }, "odd", null];

test("photos are found wherever a record names them, and get other names there", () => {
  const [found, ...others] = listPhotoNames(STORAGE_KEYS.shoppingHistory, HISTORY);
  // The slip has no title or name of its own, so its owner is the trip above it.
  expect([recordIdOf(found!), found!.owner, others]).toEqual(["native-scan:pages", "Saturday", []]);
  expect(listPhotoNames(STORAGE_KEYS.recipes, HISTORY)).toEqual([]);

  const { shoppingHistory } = STORAGE_KEYS;
  expect(changePhotoNames(shoppingHistory, HISTORY, () => "new")).toEqual(
    JSON.parse(JSON.stringify(HISTORY).replace(" pages ", "new")),
  );
  // A photo set that gets no name loses the whole member, not just its value.
  expect(changePhotoNames(shoppingHistory, HISTORY, () => undefined)).not.toHaveProperty("0.tillSlips.0.imageMediaId");
  const unnamed = [{ id: "trip", tillSlips: [{ id: "slip" }] }];
  expect(changePhotoNames(shoppingHistory, unnamed, () => "new")).toBe(unnamed);
});

test("a record that hasn't changed isn't searched again", () => {
  const read = vi.fn(() => "picture");
  // The getter counts how often the member is read. It must be enumerable, or `Object.entries`
  // would pass it over.
  const recipe = Object.defineProperty({ id: "soup" }, "displayImageMediaId", { get: read, enumerable: true });
  const before = listPhotoNames(STORAGE_KEYS.recipes, [recipe]);
  read.mockClear();
  expect(listPhotoNames(STORAGE_KEYS.recipes, [{ id: "pie" }, recipe])).toEqual(before);
  expect(before).toHaveLength(1);
  expect(read).not.toHaveBeenCalled();
});
