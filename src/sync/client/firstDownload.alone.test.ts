import "fake-indexeddb/auto";
import { beforeEach, expect, test } from "vitest";
import { readDeviceProfile } from "../../device/deviceProfile";
import readLoadedRecipeBooks from "../../recipes/books/loadedBooks";
import { recipeIsInRecipeBooks } from "../../recipes/recipeBooks";
import { savedRecipe } from "../../recipes/testing";
import { changeRecipeVault, readRecipeVault, writeRecipeVault } from "../../recipes/vault/vaultStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { askForFirstDownload, isFirstDownloadOpen } from "./firstDownload";
import { unlinkProvendiHousehold } from "./leaving";
import { noteSharedChanges } from "./noteChanges";
import { createTestHousehold, startAgain, syncDevice, syncUntilEnd, type TestDevice, use } from "./testing";

let household: ReturnType<typeof createTestHousehold>;
let home: TestDevice;
let phone: TestDevice;

const titles = () =>
  readRecipeVault()
    .value.map(({ title }) => title)
    .sort();

beforeEach(async () => {
  noteSharedChanges();
  household = createTestHousehold(["Home", "Phone"]);
  [home, phone] = household.devices as [TestDevice, TestDevice];
  use(home.store);
  writeRecipeVault(Array.from({ length: 1200 }, (_, at) => savedRecipe({ id: `r${at}`, title: `Recipe ${at}` })));
  await syncDevice(home, household.service);

  use(phone.store);
  // As a device on its own has it: nothing is noted yet.
  const state = phone.store.getItem(STORAGE_KEYS.syncClientState)!;
  phone.store.removeItem(STORAGE_KEYS.syncClientState);
  writeRecipeVault([savedRecipe({ id: "pie", title: "Phone pie" })]);
  phone.store.setItem(STORAGE_KEYS.syncClientState, state);
  askForFirstDownload();
});

/** The second page of records never arrives. */
const cutOff = () => {
  let pages = 0;
  const mishap = () => (++pages === 2 ? ("lost on the way back" as const) : undefined);
  return expect(syncDevice(phone, household.service, mishap)).rejects.toThrow("lost");
};

const type = () =>
  changeRecipeVault((recipes) => ({ recipes: [...recipes, savedRecipe({ id: "new", title: "Typed" })] }));

test("a download that is cut off goes on, and keeps what was typed since", async () => {
  await cutOff();
  const before = titles().length;
  expect([before > 0, before < 1200, titles().includes("Phone pie")]).toEqual([true, true, false]);
  type();
  await syncDevice(phone, household.service);
  expect(titles()).toHaveLength(1201);
  expect(titles()).toContain("Typed");
  expect(isFirstDownloadOpen()).toBe(false);
  const { loadedRecipeBookIds } = readLoadedRecipeBooks();
  expect(readRecipeVault().value.every((recipe) => recipeIsInRecipeBooks(recipe, loadedRecipeBookIds))).toBe(true);
  await syncDevice(home, household.service);
  expect(titles()).toContain("Typed");
  expect(titles()).not.toContain("Phone pie");
});

test("a kitchen isn't mixed with the household's where the browser ends while it is set aside, and none of it is lost", async () => {
  const alone = phone;
  for (let writes = 1; writes <= 25; writes += 1) {
    phone = await syncUntilEnd(startAgain(alone), household.service, writes);
    const isLeavingAtOnce = writes % 2 === 0;
    if (!isLeavingAtOnce) {
      await cutOff();
      expect(titles(), `after ${writes} writes`).not.toContain("Phone pie");
    }
    await unlinkProvendiHousehold({ withoutService: true });
    expect(titles(), `after ${writes} writes`).toEqual(["Phone pie"]);
  }
});

test("a kitchen that a device refuses to set aside stays as it is", async () => {
  const { setItem } = phone.store;
  phone.store.setItem = (key, text) => {
    if (text.includes("set-aside")) throw new DOMException("The store is locked.", "UnknownError");
    setItem(key, text);
  };
  await expect(syncDevice(phone, household.service)).rejects.toThrow("The store is locked.");
  expect(titles()).toEqual(["Phone pie"]);
});

test("who leaves halfway gets the own kitchen back, with what was typed since", async () => {
  await cutOff();
  type();
  await unlinkProvendiHousehold({ withoutService: true });
  expect(titles()).toEqual(["Phone pie", "Typed"]);
  expect(readDeviceProfile().linkedHouseholdId).toBeUndefined();
  expect(phone.store.getItem(STORAGE_KEYS.syncOutbox)).toBeNull();
});
