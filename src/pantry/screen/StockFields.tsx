import type { ReactNode } from "react";
import { FormSection, Notice, SecondaryButton, SelectField, TickField } from "../../shell/ui";
import {
  type AmountText,
  chooseStockScope,
  describeFood,
  type IngredientForm,
  sumIncrease,
  totalAfterSave,
} from "../ingredientForm";
import { formatPantryQuantity, resolvePantryItemDisplayUnit } from "../itemDisplay";
import { findProductKind, type StockScope } from "../productForm";
import type { ProductStockSnapshot } from "../stockEditing";
import { describeUsualSizes } from "../usualSizes";
import { AddedDatesField } from "./AddedDatesField";
import { FoodAmountField } from "./FoodAmountField";
import { ProductFields } from "./ProductFields";

type ScopeOption = readonly [StockScope, string];

function listScopes({ products, productsError }: ProductStockSnapshot): ScopeOption[] {
  const hasUnbranded = products.some(({ kind }) => kind === "unbranded");
  return [
    ["total", "All products — total ingredient stock"],
    ["unassigned", "Unassigned — product not known"],
    ...products.map(({ productId, name }): ScopeOption => [`product:${productId}`, name]),
    ...(productsError || hasUnbranded ? [] : [["new-unbranded", "Unbranded — market / loose ingredient"] as const]),
    ...(productsError ? [] : [["new-product", "Add brand / product…"] as const]),
  ];
}

type StockFieldsProps = {
  stock: ProductStockSnapshot;
  form: IngredientForm;
  /** What others have made of fields that were changed here, too. */
  news: Partial<IngredientForm>;
  areDatesTracked: boolean;
  /** The form couldn't be saved as it was. */
  isRefused: boolean;
  /** The field whose number has to be confirmed before the form is saved. */
  asked: AmountText | undefined;
  onAnswer: (form: IngredientForm) => void;
  onChange: (form: IngredientForm) => void;
  /** The packages that there are. */
  children?: ReactNode;
};

/** How much there is, and how much there should be. */
export function StockFields({
  stock,
  form,
  news,
  areDatesTracked,
  isRefused,
  asked,
  onAnswer,
  onChange,
  children,
}: StockFieldsProps) {
  const { ingredient, totalQuantity, unassignedQuantity, shortfallQuantity } = stock;
  const unit = resolvePantryItemDisplayUnit(ingredient);
  const format = (quantity: number) => formatPantryQuantity(quantity, unit).text;
  const chooseScope = (scope: StockScope) => onChange(chooseStockScope(form, scope, stock));
  const isTotal = form.scope === "total";
  const increase = sumIncrease(form, stock);
  const food = describeFood(form, stock);
  const kind = findProductKind(form, stock);
  const sizes = kind ? undefined : describeUsualSizes(ingredient);
  const ownLabel = kind ? "Product stock after saving" : "Unassigned stock";
  return (
    <FormSection
      title="Stock"
      action={
        <TickField
          label="Always in stock"
          checked={form.alwaysInStock}
          onChange={(alwaysInStock) => onChange({ ...form, alwaysInStock })}
        />
      }
    >
      <div className="pv-field-pairs">
        <FoodAmountField
          // What the editor is opened for nearly every time.
          autoFocus
          label={isTotal ? "Total ingredient stock" : ownLabel}
          food={food}
          amount={{ quantity: form.quantity, text: form.quantityText }}
          onChange={({ quantity, text }) => onChange({ ...form, quantity, quantityText: text, addsNewStock: false })}
          onLeave={() => form.addedDates && increase === 0 && onChange({ ...form, addedDates: undefined })}
          onAnswer={
            asked === "quantityText" ? (quantity) => onAnswer({ ...form, quantity, quantityText: "" }) : undefined
          }
        >
          {news.quantity !== undefined && <small>Now {format(news.quantity)}</small>}
        </FoodAmountField>
        <FoodAmountField
          label="Minimum stock"
          food={food}
          amount={{ quantity: form.minimumStock, text: form.minimumText }}
          onChange={({ quantity, text }) => onChange({ ...form, minimumStock: quantity, minimumText: text })}
          onAnswer={
            asked === "minimumText" ? (minimumStock) => onAnswer({ ...form, minimumStock, minimumText: "" }) : undefined
          }
        >
          {news.minimumStock !== undefined && <small>Now {format(news.minimumStock)}</small>}
        </FoodAmountField>
      </div>
      {areDatesTracked && increase > 0 && (
        <AddedDatesField
          amount={format(increase)}
          dates={form.addedDates}
          onChange={(addedDates) => onChange({ ...form, addedDates })}
        />
      )}
      {sizes && <p className="pv-body-muted">{sizes}</p>}
      <p role="status" aria-label="Stock save summary">
        {kind &&
          `${kind === "unbranded" ? "Unbranded" : form.productName.trim() || "Product"}: ${format(form.quantity)}. `}
        {ingredient.name} total after Save: {format(totalAfterSave(form, stock))}.
      </p>
      {children}
      <SelectField label="Brand / product" value={form.scope} options={listScopes(stock)} onChange={chooseScope} />
      {stock.productsError ? (
        <Notice tone="warning">{stock.productsError}</Notice>
      ) : (
        <p className="pv-body-muted">
          Total ingredient stock: {format(totalQuantity)}. This stock is available for recipes; it is not reserved.
          Choose a product to edit that product alone.
        </p>
      )}
      {kind && <ProductFields stock={stock} form={form} unit={unit} isRefused={isRefused} onChange={onChange} />}
      {isTotal && totalQuantity !== unassignedQuantity && (
        <p className="pv-body-muted">
          Enter the actual amount you have, including all brands and unassigned stock. Reducing this total reduces
          existing product stock; an increase is added as unassigned stock.
        </p>
      )}
      {shortfallQuantity > 0 &&
        !kind &&
        (isTotal ? (
          <Notice tone="warning" role="note">
            <p>An earlier stock adjustment needs to be checked before changing the total.</p>
            <SecondaryButton onClick={() => chooseScope("unassigned")}>Review unassigned stock</SecondaryButton>
          </Notice>
        ) : (
          <Notice tone="warning" role="note">
            <p>
              Earlier stock adjustment: −{format(shortfallQuantity)}. Keep it unless you have counted the remaining
              stock.
            </p>
            <TickField
              label="Confirm counted stock and clear earlier shortfall"
              checked={form.confirmCounted}
              onChange={(confirmCounted) => onChange({ ...form, confirmCounted })}
            />
          </Notice>
        ))}
    </FormSection>
  );
}
