import "../../../shell/ui/styles/kit.css";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { clearStorageExceptDataEpoch } from "../../../storage/deviceReset";
import { STORAGE_KEYS } from "../../../storage/keys";
import { writeStoredValue } from "../../../storage/storedValues";
import { withStoredData } from "../../../storage/withStoredData";
import { render } from "../../../testing/render";
import UnfinishedPurchase from "./UnfinishedPurchase";

test("an unfinished purchase waits for its shop and its rows, and goes on by itself once they are here", async () => {
  const store = (key: string, value: object) => withStoredData(() => writeStoredValue(key, value));
  clearStorageExceptDataEpoch();
  const startedAt = new Date().toISOString();
  await store(STORAGE_KEYS.pendingShoppingPurchase, {
    schemaVersion: 1,
    shopId: "spar",
    shoppingItemIds: ["tomatoes"],
    startedAt,
    operationId: "operation",
    confirmedTillSlip: { id: "slip", currency: "NAD", lines: [] },
  });
  render(<UnfinishedPurchase onSaved={() => {}} onStarted={() => {}} />);
  await expect.element(page.getByText(/its original shop is no longer available on this device/)).toBeVisible();
  await store(STORAGE_KEYS.savedShops, [{ id: "spar", name: "Spar", createdAt: startedAt, updatedAt: startedAt }]);
  await expect.element(page.getByText(/original Shopping items are not available on this device yet/)).toBeVisible();
  const row = { id: "tomatoes", name: "Tomatoes", quantity: 400, unit: "g", checked: true, notes: "" };
  await store(STORAGE_KEYS.shoppingItems, [row]);
  await expect.element(page.getByRole("dialog", { name: "Confirm Purchased Weights" })).toBeVisible();
});
