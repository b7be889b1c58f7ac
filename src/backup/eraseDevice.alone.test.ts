import { expect, test, vi } from "vitest";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { finishErasure } from "./eraseDevice";

vi.mock("../storage/media/vault/vaultUpkeep", () => ({
  eraseRecipeMediaVault: () => Promise.reject(new Error("The photos are in use.")),
}));

test("an erasure that fails says why, also where its mark stays", async () => {
  vi.stubGlobal("navigator", { onLine: false });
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
