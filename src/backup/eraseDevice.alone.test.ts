import { expect, test, vi } from "vitest";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { finishErasure } from "./eraseDevice";

const erase = vi.hoisted(() => ({ photos: async () => {} }));
vi.mock("../storage/media/vault/vaultUpkeep", () => ({ eraseRecipeMediaVault: () => erase.photos() }));

test("an erasure stays noted until nothing else is left", async () => {
  vi.stubGlobal("navigator", { onLine: false });
  vi.stubGlobal("location", { pathname: "/" });
  vi.stubGlobal("document", { cookie: "" });
  const store = installDeviceStore();
  for (const key of [STORAGE_KEYS.unfinishedErase, STORAGE_KEYS.recipes, STORAGE_KEYS.savedShops]) {
    store.setItem(key, "true");
  }
  const removed = vi.spyOn(store, "removeItem");
  await finishErasure();
  const left: readonly string[] = [STORAGE_KEYS.recipes, STORAGE_KEYS.savedShops, STORAGE_KEYS.unfinishedErase];
  expect(removed.mock.calls.flat().filter((key) => left.includes(key))).toEqual(left);
});

test("an erasure that fails says why, also where its mark stays", async () => {
  vi.stubGlobal("navigator", { onLine: false });
  erase.photos = () => Promise.reject(new Error("The photos are in use."));
  const told = vi.spyOn(console, "error").mockReturnValue();
  const store = installDeviceStore();
  store.setItem(STORAGE_KEYS.unfinishedErase, "true");
  const { removeItem } = store;
  store.removeItem = (key) => {
    if (key === STORAGE_KEYS.unfinishedErase) throw new Error("The store is locked.");
    removeItem.call(store, key);
  };
  await expect(finishErasure()).rejects.toThrow("The photos are in use.");
  expect(told).toHaveBeenCalledOnce();
});
