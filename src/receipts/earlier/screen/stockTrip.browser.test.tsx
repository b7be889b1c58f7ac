import "../../../shell/ui/styles/kit.css";
import "../../trips/screen/trips.css";
import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { readPantryState } from "../../../pantry/pantryState";
import { useStored } from "../../../shell/useStored";
import { readShoppingHistory, tripList } from "../../../shopping/shoppingTrips";
import { clearStorageExceptDataEpoch } from "../../../storage/deviceReset";
import { writeStoredValue } from "../../../storage/storedValues";
import { withStoredData } from "../../../storage/withStoredData";
import { render } from "../../../testing/render";
import { stockEarlierTrip } from "../stockEarlierTrip";
import { confirmedTrip } from "../testing";
import StockTripDialog from "./StockTripDialog";

beforeEach(() => clearStorageExceptDataEpoch());

const button = (name: string) => page.getByRole("button", { name, exact: true });
const readTrips = () => readShoppingHistory().value;

function OpenDialog({ onStocked }: { onStocked: (message: string) => void }) {
  const [trip] = useStored(tripList.key, readTrips);
  return <StockTripDialog trip={trip!} onClose={() => {}} onStocked={onStocked} />;
}

test("each item of an earlier trip is decided, and all of them come into the pantry once", async () => {
  await withStoredData(() => writeStoredValue(tripList.key, [confirmedTrip("trip")]));
  const onStocked = vi.fn<(message: string) => void>();
  render(
    <main className="pv-page" data-theme="fresh" data-device-layout="phone">
      <OpenDialog onStocked={onStocked} />
    </main>,
  );
  const stock = button("Stock Pantry");
  await expect.element(stock).toBeDisabled();
  await button("Keep on receipt only: Sunlight").click();

  await button("Match Ingredient: Blue thingies").click();
  await page.getByRole("searchbox").or(page.getByRole("combobox")).fill("butter");
  await page
    .getByRole("radio", { name: /^Butter\b/ })
    .first()
    .click();
  await page.getByLabelText("Quantity bought").fill("0,5");
  await page.getByLabelText("Unit", { exact: true }).fill("kg");
  await button("Use Selected Ingredient").click();
  await expect.element(page.getByText("REVIEWED")).toBeVisible();

  await button("Add as Custom Pantry Ingredient: Auntie's secret sauce").click();
  await button("Save Target").click();
  await expect.element(page.getByText(/Enter the non-liquid weight in grams/)).toBeVisible();
  await page.getByLabelText("Pantry amount").fill("250");
  await button("Save Target").click();
  await expect.element(page.getByText("ADDED AS CUSTOM")).toBeVisible();

  await stock.click();
  await expect
    .poll(() => onStocked.mock.calls[0]?.[0])
    .toBe("3 food item(s) stocked. 0 household item(s) saved. 1 skipped.");
  const held = () =>
    readPantryState()
      .value.stock.filter(({ quantity }) => quantity > 0)
      .map(({ quantity }) => quantity)
      .sort((a, b) => a - b);
  expect(held()).toEqual([250, 500, 1000]);
  await expect(stockEarlierTrip("trip", [])).rejects.toThrow("already been stocked");
  expect(held()).toEqual([250, 500, 1000]);
});
