import type { PriceBasisUnit, PurchaseMethod, PurchaseRule } from "../../catalogue/catalogueRecords";
import { changePurchaseRuleRetailUnit, purchaseMethodLabel } from "../../catalogue/purchase/purchaseRules";
import { getAllowedStockUnits } from "../../catalogue/purchase/stockUnits";
import { AmountField, FormSection, SecondaryButton, SelectField, TickField } from "../../shell/ui";
import { choosePurchaseMethod, createPackageLine, type IngredientForm } from "../ingredientForm";
import { resolvePantryItemUnit } from "../itemDisplay";
import type { PantryItem } from "../pantryRecords";
import { findChosenProduct } from "../productForm";
import type { ProductStockSnapshot } from "../stockEditing";
import { AddToShopButton } from "./AddToShopButton";
import { PackageSizeFields, showAimed } from "./PackageSizeFields";

const METHODS: readonly PurchaseMethod[] = ["fixed-package", "loose-by-weight", "variable-weight-pack"];

const PRICE_BASES: readonly (readonly [PriceBasisUnit, string])[] = [
  ["kg", "Per kg"],
  ["100-g", "Per 100 g"],
  ["litre", "Per litre"],
  ["each", "Per item"],
];

type Limit = "minimumPurchase" | "sellingIncrement" | "typicalPurchaseMinimum" | "typicalPurchaseMaximum";

const LIMITS: Record<PurchaseMethod, readonly (readonly [Limit, string])[]> = {
  "fixed-package": [],
  "loose-by-weight": [
    ["minimumPurchase", "Minimum purchase (optional)"],
    ["sellingIncrement", "Selling increment (optional)"],
  ],
  "variable-weight-pack": [
    ["minimumPurchase", "Minimum purchase (optional)"],
    ["typicalPurchaseMinimum", "Typical weight from (optional)"],
    ["typicalPurchaseMaximum", "Typical weight to (optional)"],
  ],
};

const PACKAGE_SIZE_NAMES = { size: "Package size", label: "Label", none: "No package sizes saved yet." };

type PurchaseFieldsProps = {
  item: PantryItem;
  stock: ProductStockSnapshot;
  form: IngredientForm;
  /** The line for which the editor was opened, and whether it is a new one. */
  aimedId?: string | undefined;
  isNewAimed?: boolean;
  onChange: (form: IngredientForm) => void;
};

/** How the ingredient is bought. */
export function PurchaseFields({ item, stock, form, aimedId, isNewAimed, onChange }: PurchaseFieldsProps) {
  const rule = form.purchaseRule;
  const isNew = form.scope === "new-product" || form.scope === "new-unbranded";
  const product = findChosenProduct(form, stock);
  const units = getAllowedStockUnits(item);
  const isInPackages = rule.method === "fixed-package";
  const showsPackages = isInPackages || (aimedId !== undefined && !isNewAimed);
  const changeRule = (part: Partial<PurchaseRule>) => onChange({ ...form, purchaseRule: { ...rule, ...part } });
  const addLine = () => {
    const line = createPackageLine(resolvePantryItemUnit(item));
    onChange({ ...form, packageSizes: [...form.packageSizes, line] });
  };
  return (
    <FormSection
      title="Purchase Method"
      action={
        isInPackages && (
          <SecondaryButton className="pv-compact" onClick={addLine}>
            Add package size
          </SecondaryButton>
        )
      }
    >
      {isNewAimed && !isInPackages && <p className="pv-body-muted">Choose Fixed packages to add a package size.</p>}
      <SelectField
        ref={isNewAimed && !isInPackages ? showAimed : undefined}
        label="Purchase method"
        value={rule.method}
        options={METHODS.map((method) => [method, purchaseMethodLabel(method)] as const)}
        onChange={(method) => onChange(choosePurchaseMethod(form, method))}
      />
      {showsPackages && (
        <PackageSizeFields
          lines={form.packageSizes}
          units={units}
          names={PACKAGE_SIZE_NAMES}
          aimedId={aimedId}
          onChange={(packageSizes) => onChange({ ...form, packageSizes })}
          renderActions={(line) =>
            !isNew && !product?.pendingDefinition && <AddToShopButton item={item} line={line} product={product} />
          }
        />
      )}
      {isInPackages ? (
        <>
          {isNew && <p className="pv-body-muted">Save this product before adding its packages to Shop.</p>}
          <TickField
            label="Round shopping list to package size"
            checked={form.roundShoppingToPackageSize}
            onChange={(roundShoppingToPackageSize) => onChange({ ...form, roundShoppingToPackageSize })}
          />
        </>
      ) : (
        <div className="pv-field-pairs">
          <SelectField
            label="Retail unit"
            value={rule.retailUnit}
            options={units.map((unit) => [unit, unit] as const)}
            onChange={(unit) => onChange({ ...form, purchaseRule: changePurchaseRuleRetailUnit(rule, unit) })}
          />
          <SelectField
            label="Price basis (optional)"
            value={rule.priceBasisUnit}
            options={PRICE_BASES}
            onChange={(priceBasisUnit) => changeRule({ priceBasisUnit })}
          />
          {LIMITS[rule.method].map(([limit, label]) => (
            <AmountField
              key={`${limit} ${rule.retailUnit}`}
              label={label}
              defaultValue={rule[limit]}
              onChange={(amount) => changeRule({ [limit]: amount || undefined })}
            />
          ))}
        </div>
      )}
    </FormSection>
  );
}
