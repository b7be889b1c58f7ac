import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { render } from "../../testing/render";
import type { ScannedInboxRecord } from "../inbox/inboxRecords";
import { WaitingProduct } from "./WaitingProduct";

const TIME = "2027-01-01T08:00:00.000Z";
const RECORD: ScannedInboxRecord = {
  schemaVersion: 1,
  id: "rice",
  source: "pantry",
  status: "ready-to-stock",
  barcode: "",
  productName: "Rice",
  ingredientId: "ING-001172",
  packageCount: 1,
  packageQuantity: 500,
  packageUnit: "g",
  createdAt: TIME,
  updatedAt: TIME,
};

test("a product is stocked with the number of packages that its review has just confirmed", async () => {
  const nothing = () => {};
  const draw = (record: ScannedInboxRecord) => (
    <WaitingProduct
      record={record}
      profile={undefined}
      pantries={{ options: [], defaultId: "" }}
      isSelected={false}
      onSelect={nothing}
      onSay={nothing}
      onReview={nothing}
    />
  );
  const { rerender } = render(draw(RECORD));
  const packages = page.getByLabelText("Packages");
  await packages.fill("2");
  rerender(draw({ ...RECORD, productName: "Brown rice" }));
  await expect.element(packages).toHaveValue("2");
  rerender(draw({ ...RECORD, packageCount: 3 }));
  await expect.element(packages).toHaveValue("3");
});
