import { useState } from "react";
import { messageOf } from "../../base/errors";
import type { ProductGroup } from "../../products/productGroups";
import { SecondaryButton, useSaving } from "../../shell/ui";
import { sendPantryPackageToShop } from "../../shopping/shoppingOperations";
import { withStoredData } from "../../storage/withStoredData";
import type { PackageLine } from "../ingredientForm";
import type { PantryItem } from "../pantryRecords";
import readPantryRecords from "../startupPantry";

type AddToShopButtonProps = { item: PantryItem; line: PackageLine; product: ProductGroup | undefined };

/** Puts one package of an ingredient on the shopping list, at once: the editor's own Save has no part in it. */
export function AddToShopButton({ item, line, product }: AddToShopButtonProps) {
  const [status, setStatus] = useState("");
  const [isSaving, save] = useSaving();
  const saved = product?.skus.filter((sku) => sku.packageQuantity === line.size && sku.packageUnit === line.unit);
  const productProfileId = saved?.length === 1 ? saved[0]!.id : undefined;
  const chosen = product && { productGroupId: product.groupId, productProfileId };
  const send = () =>
    save(
      async () => {
        const { addedCount } = await withStoredData(() => {
          // As recipes count the stock: without what has expired, or stands in a pantry that isn't loaded.
          const stock = [...readPantryRecords().recipePantryItems, { ...item, quantity: 0 }];
          return sendPantryPackageToShop(item, line, stock, chosen);
        });
        setStatus(
          addedCount > 0
            ? `${item.name} added to shopping list. Cancel edits only discards unsaved changes.`
            : "Choose a package size and unit first.",
        );
      },
      (error) => setStatus(messageOf(error, "The package was not added. Please try again.")),
    );
  return (
    <>
      <SecondaryButton
        className="pv-compact"
        disabled={!(line.size > 0) || line.unit === ""}
        loading={isSaving}
        onClick={send}
      >
        Add to Shop
      </SecondaryButton>
      {status && (
        <p role="status" className="pv-package-status">
          {status}
        </p>
      )}
    </>
  );
}
