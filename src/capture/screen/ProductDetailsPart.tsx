import { Pencil } from "lucide-react";
import { messageOf } from "../../base/errors";
import { findStatedUnit } from "../../catalogue/units/packageQuantity";
import { MatchIngredientField } from "../../products/screen/MatchIngredientField";
import { SecondaryButton, SelectField, TextField } from "../../shell/ui";
import { selectedOnEntry } from "../../shell/ui/selectedOnEntry";
import {
  chooseIngredientMatch,
  describeProduct,
  nameAsIdentified,
  type ProductScan,
  type TypedSize,
  withPackageSize,
} from "../scan/productScan";
import { BrandAndSize } from "./BrandAndSize";
import type { ProductScanWork } from "./useProductScan";

const UNITS = ["g", "kg", "ml", "l", "each"];

/** What is known of a product that was found, and what isn't. */
export function ProductDetailsPart({ work }: { work: ProductScanWork }) {
  const { scan, isBusy } = work;
  const product = describeProduct(scan);
  if (!product) return null;
  const { productName, brand, size, ingredientId, isGuess, ownIngredient } = product;
  /** What the user says counts at once. What can't be is said in words. */
  const tryTo = (change: (scan: ProductScan) => ProductScan) => {
    work.say("");
    try {
      work.change(change(scan));
      return true;
    } catch (error) {
      work.say(messageOf(error, "This could not be changed."));
      return false;
    }
  };
  const isMatchOpen = !ownIngredient && (!ingredientId || isGuess || scan.isMatchChosen);
  const isOpen = !size || isMatchOpen || scan.isMatchChosen;
  return (
    <section className="pv-part" aria-label={isOpen ? "Complete product details" : "Product details"}>
      <div>
        <h3 className="pv-group-title">{productName}</h3>
        <BrandAndSize brand={brand} size={size} />
        {!size && (
          <p className="pv-body-muted">
            Package size missing. Add the printed size photo or enter the amount and unit.
          </p>
        )}
        {ownIngredient && <p className="pv-body-muted">Stock as identified: {ownIngredient}</p>}
      </div>
      {isMatchOpen && (
        <MatchIngredientField
          productName={productName}
          ingredientId={ingredientId}
          disabled={isBusy}
          onSelect={(id = "") => tryTo((now) => chooseIngredientMatch(now, id))}
        />
      )}
      {scan.typedSize && !size && (
        <PackageSizeForm
          typed={scan.typedSize}
          isDisabled={isBusy}
          onType={(typedSize) => work.change({ ...scan, typedSize })}
          onUse={({ amount, unit }) => tryTo((now) => withPackageSize(now, amount, unit))}
        />
      )}
      {isOpen && (
        <div className="pv-cluster">
          {!size && !scan.typedSize && (
            <SecondaryButton
              className="pv-compact"
              disabled={isBusy}
              onClick={() => work.change({ ...scan, typedSize: { amount: "", unit: "g" } })}
            >
              <Pencil />
              Enter size manually
            </SecondaryButton>
          )}
          {ownIngredient ? (
            <SecondaryButton
              className="pv-compact"
              disabled={isBusy}
              onClick={() => tryTo((now) => chooseIngredientMatch(now, ""))}
            >
              Choose from All ingredients
            </SecondaryButton>
          ) : (
            <SecondaryButton className="pv-compact" disabled={isBusy} onClick={() => tryTo(nameAsIdentified)}>
              Stock as identified
            </SecondaryButton>
          )}
        </div>
      )}
    </section>
  );
}

type PackageSizeFormProps = {
  typed: TypedSize;
  isDisabled: boolean;
  onType: (typed: TypedSize) => void;
  onUse: (typed: TypedSize) => void;
};

function PackageSizeForm({ typed, isDisabled, onType, onUse }: PackageSizeFormProps) {
  const { amount, unit } = typed;
  return (
    <form
      className="pv-scan-size"
      onSubmit={(event) => {
        event.preventDefault();
        onUse(typed);
      }}
    >
      <div className="pv-field-pairs">
        <TextField
          {...selectedOnEntry}
          label="Amount per package"
          inputMode="decimal"
          // It opens to be typed in.
          autoFocus
          value={amount}
          onChange={(text) => onType({ amount: text, unit: findStatedUnit(text, UNITS) ?? unit })}
        />
        <SelectField
          label="Unit"
          options={UNITS.map((one) => [one, one])}
          value={unit}
          onChange={(chosen) => onType({ amount, unit: chosen })}
        />
      </div>
      <SecondaryButton type="submit" disabled={isDisabled || amount.trim() === ""}>
        Use entered size
      </SecondaryButton>
    </form>
  );
}
