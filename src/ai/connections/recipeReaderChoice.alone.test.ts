/*
 * Saves choices of a recipe reader on a fresh device store and reads them back. The first test
 * covers refused and accepted approvals and the way back to the usual reader; the second spoils
 * one field of a valid stored approval at a time.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { installDeviceStore } from "../../testing/deviceStore";
import { readRecipeReaderChoice, saveRecipeReaderChoice } from "./recipeReaderChoice";

const KEY = "provendi.recipe-reader.v1";
/**
 * "0a" 32 times gives the 64 lowercase hex digits that a derived id must have. The uppercase form
 * is refused below.
 */
const DERIVED = `openrouter:${"0a".repeat(32)}`;

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
  // Saving dispatches its change event on window, for which a bare EventTarget is enough.
  vi.stubGlobal("window", new EventTarget());
});

test("a reader is used only with an approval for one connection", () => {
  expect(() => saveRecipeReaderChoice("minimax", false, DERIVED)).toThrow("Approve your own account");
  expect(() => saveRecipeReaderChoice("minimax", true, DERIVED.toUpperCase())).toThrow("Check this recipe connection");
  expect(() => saveRecipeReaderChoice("google-drive", true, "a b")).toThrow("Connect Google");
  expect(readRecipeReaderChoice()).toEqual({});
  saveRecipeReaderChoice("google-drive", true, "drive-1");
  expect(readRecipeReaderChoice()).toMatchObject({ googleDriveConsent: { connectionId: "drive-1" } });
  saveRecipeReaderChoice("minimax", true, DERIVED);
  expect(readRecipeReaderChoice()).toMatchObject({ miniMaxConsent: { connectionId: DERIVED } });
  saveRecipeReaderChoice("current");
  expect(readRecipeReaderChoice()).toEqual({});
});

test.each([
  { consentVersion: 1 },
  { ownAccount: "true" },
  { approvedAt: "soon" },
  { connectionId: "00000000-0000-1000-8000-000000000000" },
])("a stored approval with %j doesn't hold", (change) => {
  saveRecipeReaderChoice("minimax", true, DERIVED);
  // The change is spread last, so it replaces one field and leaves the others valid.
  store.setItem(KEY, JSON.stringify({ ...JSON.parse(store.getItem(KEY)!), ...change }));
  expect(readRecipeReaderChoice()).toEqual({});
});
