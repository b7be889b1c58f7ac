/*
 * Turns a shared product into a stored link between an ingredient and a retailer's product, and on
 * request puts the ingredient on the shopping list. Submitting first runs `findProblem`; then
 * `saveLink` stores the link, adds the shopping item as a separate write, reports through
 * `onMessage` and closes. When no shop has a delivery service yet, the services dialog opens from
 * here, and this form keeps its state because it stays mounted.
 */
import { useId, useState } from "react";
import { messageOf } from "../../../base/errors";
import type { PantryItem } from "../../../pantry/pantryRecords";
import { matchPantryItemByIngredientName } from "../../../recipes/pantryMatching";
import {
  AmountField,
  ModalDialog,
  PrimaryButton,
  Refusal,
  type Say,
  SecondaryButton,
  SelectField,
  TextField,
  TickField,
  useSaving,
} from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { sanitizeDeliveryUrl } from "../../deliveryLinks";
import { buildDeliveryProductMapping, findReplacedProductMapping } from "../../deliveryProducts";
import { listDeliveryShops, readDeliveryService } from "../../deliveryServices";
import { saveDeliveryProductLink } from "../../deliveryShops";
import { readSavedShops } from "../../savedShops";
import type { SharedProduct } from "../../sharedProduct";
import { addManualShoppingItem } from "../../shoppingOperations";
import type { SavedShop } from "../../shopRecords";
import { DeliveryServicesDialog } from "./DeliveryServicesDialog";

type SaveGroceryProductDialogProps = {
  product: SharedProduct;
  savedShops: readonly SavedShop[];
  shopsUnreadable: boolean;
  pantryItems: readonly PantryItem[];
  onClose: () => void;
  onMessage: Say;
};

/**
 * Pairs of value and label, which are the same text for units.
 */
const UNITS = ["g", "kg", "ml", "l", "each", "pack"].map((unit) => [unit, unit] as const);

/** Links a product that another application shared to an ingredient. */
export function SaveGroceryProductDialog({
  product,
  savedShops,
  shopsUnreadable,
  pantryItems,
  onClose,
  onMessage,
}: SaveGroceryProductDialogProps) {
  // Kept without a setter, so it stays the starting point against which unsaved changes are
  // measured. A later `product` prop changes neither this nor the form.
  const [before] = useState({
    shopId: "",
    ingredientName: product.name,
    retailerProductName: product.name,
    productUrl: product.url,
    packageSize: "",
    packageUnit: "g",
    barcode: "",
  });
  const [form, setForm] = useState(before);
  // Lives outside `form`, so changing this tick alone doesn't count as an unsaved change.
  const [addsToList, setAddsToList] = useState(true);
  const [error, setError] = useState("");
  const [isSettingUp, setSettingUp] = useState(false);
  const [isSaving, save] = useSaving();
  const formId = useId();
  const namesId = useId();
  const shops = listDeliveryShops(savedShops);
  // Until a shop is chosen `form.shopId` is empty and the first shop is used; the same happens if
  // the chosen one disappears. The fallback isn't written into the form, so it doesn't count as an
  // unsaved change. Code that saves must therefore take `shop.id` and not `form.shopId`.
  const shop = shops.find(({ id }) => id === form.shopId) ?? shops[0];
  // Merges into the latest state, so two changes before the next render don't overwrite each
  // other.
  const change = (part: Partial<typeof form>) => setForm((latest) => ({ ...latest, ...part }));

  // Returns the first problem in words, or an empty string when there is none. The order matters:
  // a link of blanks only is reported as missing, and only a filled one such as
  // `javascript:alert(1)` as invalid.
  const findProblem = (): string => {
    if (!shop) return "Choose or set up a delivery service.";
    if ([form.ingredientName, form.retailerProductName, form.productUrl].some((text) => text.trim() === "")) {
      return "Ingredient, retailer product, and product link are required.";
    }
    if (sanitizeDeliveryUrl(form.productUrl) === "") {
      return "Enter a valid product link beginning with http:// or https://.";
    }
    return "";
  };

  // Stores the link before the shopping item. An error up to that point rejects and leaves the
  // dialog open with a refusal; a failure afterwards only changes the message.
  const saveLink = async (shopId: string) => {
    const ingredientName = form.ingredientName.trim();
    const { item, confidence } = matchPantryItemByIngredientName(ingredientName, pantryItems);
    // A match of "unknown" confidence isn't tied to a pantry item, so the link then rests on the
    // typed name alone.
    const ingredientId = confidence === "unknown" ? undefined : item?.id;
    // An empty size becomes 0 here, because `Number("")` is 0.
    const input = { ...form, ingredientId, packageSize: Number(form.packageSize) };
    const saved = await withStoredData(() => {
      // Reads the shops again inside the storage callback, since the `savedShops` prop may be
      // older than what is stored. The link to be replaced must come from the stored version; a
      // shop without a service counts as having no links.
      const stored = readDeliveryService(readSavedShops().value.find(({ id }) => id === shopId));
      const existing = findReplacedProductMapping(stored?.productMappings ?? [], input);
      // The unit starts as "g" even if no size is entered. Without a size it is dropped, so the
      // link doesn't claim grams of nothing; a size of 2 with "l" keeps its "l".
      const packageUnit = form.packageSize === "" ? "" : form.packageUnit;
      const link = buildDeliveryProductMapping({ ...input, packageUnit, existing });
      return saveDeliveryProductLink(shopId, link).shop;
    });
    // Thrown before the shopping item is added, so a vanished service leaves no stray entry on the
    // list.
    if (!saved) throw new Error("This delivery service was removed on another device. Choose another one.");
    const linked = `${form.retailerProductName.trim()} linked to ${ingredientName} for ${saved.name}`;
    // Caught separately because the link is already stored by now. Passed on to the submit
    // handler, this failure would be reported with "Nothing was changed.", which would be untrue.
    try {
      if (addsToList) await withStoredData(() => addManualShoppingItem(ingredientName));
      onMessage(`${linked}${addsToList ? " and added to Shopping" : ""}.`);
    } catch {
      onMessage(`${linked}. It could not be added to Shopping.`, "danger");
    }
    onClose();
  };

  // The footer's button lies outside the form and submits it through `formId`. Some fields are
  // normalized as they are typed: a package size that isn't above zero becomes an empty string,
  // and a barcode keeps only its digits, so "60-01 2" is stored as "60012".
  return (
    <ModalDialog
      open
      title="Save Grocery Product"
      titleReturnsOnClick={false}
      fitVisualViewport
      closeDisabled={isSaving}
      unsavedChanges={{
        active: Object.entries(before).some(([name, value]) => form[name as keyof typeof form] !== value),
      }}
      onClose={onClose}
      footer={({ requestClose }) => (
        <>
          <SecondaryButton disabled={isSaving} onClick={requestClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton type="submit" form={formId} loading={isSaving} loadingLabel="Saving">
            Save Product Link
          </PrimaryButton>
        </>
      )}
    >
      <form
        id={formId}
        className="pv-stack"
        noValidate
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          const problem = findProblem();
          // Also clears the refusal of an earlier attempt when there is no problem now.
          setError(problem);
          // `findProblem` already reports a missing shop; the second condition tells TypeScript
          // that `shop` exists below.
          if (problem || !shop) return;
          save(
            () => saveLink(shop.id),
            (failure) => setError(`${messageOf(failure, "The product link could not be saved.")} Nothing was changed.`),
          );
        }}
      >
        {shop ? (
          <SelectField
            label="Delivery service"
            value={shop.id}
            options={shops.map(({ id, name }) => [id, name] as const)}
            onChange={(shopId) => change({ shopId })}
          />
        ) : (
          <SecondaryButton onClick={() => setSettingUp(true)}>Set Up Delivery Service</SecondaryButton>
        )}
        <TextField
          label="Provendi ingredient *"
          list={namesId}
          autoComplete="off"
          value={form.ingredientName}
          onChange={(ingredientName) => change({ ingredientName })}
        >
          <datalist id={namesId}>
            {[...new Set(pantryItems.map(({ name }) => name))].map((name) => (
              <option key={name} value={name} />
            ))}
          </datalist>
        </TextField>
        <TextField
          label="Retailer product *"
          value={form.retailerProductName}
          onChange={(retailerProductName) => change({ retailerProductName })}
        />
        <TextField
          label="Product link *"
          inputMode="url"
          autoCapitalize="none"
          spellCheck={false}
          value={form.productUrl}
          onChange={(productUrl) => change({ productUrl })}
        />
        <div className="pv-field-pairs">
          <AmountField
            label="Package size"
            defaultValue={form.packageSize}
            onChange={(size) => change({ packageSize: size > 0 ? String(size) : "" })}
          />
          <SelectField
            label="Unit"
            value={form.packageUnit}
            options={UNITS}
            onChange={(packageUnit) => change({ packageUnit })}
          />
        </div>
        <TextField
          label="Barcode"
          inputMode="numeric"
          value={form.barcode}
          onChange={(typed) => change({ barcode: typed.replace(/\D/g, "") })}
        />
        <TickField label="Add ingredient to Shopping" checked={addsToList} onChange={setAddsToList} />
      </form>
      <Refusal>{error}</Refusal>
      {isSettingUp && (
        <DeliveryServicesDialog
          savedShops={savedShops}
          shopsUnreadable={shopsUnreadable}
          onClose={() => setSettingUp(false)}
        />
      )}
    </ModalDialog>
  );
}
