import { expect, test } from "vitest";
import { MASTER_PANTRY_ID } from "../storage/keys";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { selectOpeningItems } from "./viewedPantry";

const item = (id: string) => ({ id }) as PantryItem;
const pantry = (id: string, ...items: string[]) => ({ id, items: items.map(item) }) as unknown as PantryProfile;
const PANTRIES = [pantry(MASTER_PANTRY_ID), pantry("kitchen", "rice", "eggs"), pantry("cellar", "wine")];
const LOADED = ["rice", "eggs", "wine"].map(item);

test.each([
  ["several pantries are loaded", ["kitchen", "cellar"], ["kitchen", "cellar"], ["rice", "eggs"]],
  ["the first of them is hidden", ["kitchen", "cellar"], ["cellar"], ["wine"]],
  ["the catalogue's own comes first", [MASTER_PANTRY_ID, "cellar"], ["kitchen", "cellar"], ["rice", "eggs", "wine"]],
])("Home counts what Pantry then lists, also when %s", (_when, loadedIds, visibleIds, expected) => {
  expect(selectOpeningItems(LOADED, PANTRIES, loadedIds, visibleIds).map(({ id }) => id)).toEqual(expected);
});
