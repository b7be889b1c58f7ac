import { Pencil } from "lucide-react";
import { useMemo, useState } from "react";
import { messageOf } from "../../base/errors";
import { findConnectedMilIngredientByNameOrAlias } from "../../catalogue/identity/lookup";
import {
  searchCatalogueIngredients,
  suggestCatalogueIngredients,
} from "../../recipes/ingredients/catalogueSuggestions";
import { SearchField, SecondaryButton, SelectField, TextField } from "../../shell/ui";
import {
  chooseIngredientMatch,
  describeProduct,
  nameAsIdentified,
  nameIngredient,
  type ProductScan,
  withPackageSize,
} from "../scan/productScan";
import { BrandAndSize } from "./BrandAndSize";
import type { ProductScanWork } from "./useProductScan";

const UNITS = ["g", "kg", "ml", "l", "each"].map((unit) => [unit, unit] as const);

/** What is known of a product that was found, and what isn't. */
export function ProductDetailsPart({ work }: { work: ProductScanWork }) {
  const { scan, isBusy } = work;
  const [isTyping, setTyping] = useState(false);
  const product = describeProduct(scan);
  if (!product) return null;
  const { productName, brand, size, ingredientId, ownIngredient } = product;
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
  const isOpen = !size || (!ingredientId && !ownIngredient) || scan.isMatchChosen;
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
      {!ownIngredient && (!ingredientId || scan.isMatchChosen) && (
        <MatchIngredient
          productName={productName}
          ingredientId={ingredientId}
          isDisabled={isBusy}
          onSelect={(id) => tryTo((now) => chooseIngredientMatch(now, id))}
        />
      )}
      {isTyping && !size && (
        <PackageSizeForm
          isDisabled={isBusy}
          onUse={(quantity, unit) => tryTo((now) => withPackageSize(now, quantity, unit)) && setTyping(false)}
        />
      )}
      {isOpen && (
        <div className="pv-cluster">
          {!size && !isTyping && (
            <SecondaryButton className="pv-compact" disabled={isBusy} onClick={() => setTyping(true)}>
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

type PackageSizeFormProps = { isDisabled: boolean; onUse: (quantity: string, unit: string) => void };

function PackageSizeForm({ isDisabled, onUse }: PackageSizeFormProps) {
  const [quantity, setQuantity] = useState("");
  const [unit, setUnit] = useState("g");
  return (
    <form
      className="pv-scan-size"
      onSubmit={(event) => {
        event.preventDefault();
        onUse(quantity, unit);
      }}
    >
      <TextField
        label="Amount per package"
        inputMode="decimal"
        // It opens to be typed in.
        autoFocus
        value={quantity}
        onChange={setQuantity}
      />
      <SelectField label="Unit" options={UNITS} value={unit} onChange={setUnit} />
      <SecondaryButton type="submit" disabled={isDisabled || quantity.trim() === ""}>
        Use entered size
      </SecondaryButton>
    </form>
  );
}

type MatchIngredientProps = {
  productName: string;
  ingredientId: string | undefined;
  isDisabled: boolean;
  onSelect: (ingredientId: string) => void;
};

/** The catalogue's ingredient that the package holds. */
function MatchIngredient({ productName, ingredientId, isDisabled, onSelect }: MatchIngredientProps) {
  const [query, setQuery] = useState(() => nameIngredient(ingredientId));
  const found = useMemo(() => searchCatalogueIngredients(query), [query]);
  const picks = useMemo(() => suggestCatalogueIngredients(productName, 4), [productName]);
  const select = (id: string, name: string) => {
    setQuery(name);
    onSelect(id);
  };
  return (
    <>
      <p className="pv-body-muted" role="status">
        {ingredientId
          ? "Check the ingredient match before stocking."
          : query.trim() && found.length === 0
            ? "No match found in All ingredients. Try another ingredient name."
            : "Choose a match or search All ingredients."}
      </p>
      <SearchField
        aria-label="Match ingredient"
        placeholder="Type an ingredient name…"
        disabled={isDisabled}
        value={query}
        onChange={(text) => select(findConnectedMilIngredientByNameOrAlias(text)?.ingredientId ?? "", text)}
        showAllSuggestions
        suggestions={found.map(({ ingredientId: id, ingredientName, category, subcategory }) => ({
          id,
          label: ingredientName,
          detail: `${category} / ${subcategory}`,
        }))}
        onSuggestionSelect={({ id, label }) => select(id, label)}
      />
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form */}
      <div className="pv-cluster" role="group" aria-label="Suggested ingredient matches">
        {picks
          .filter((pick) => pick.ingredientId !== ingredientId)
          .map((pick) => (
            <SecondaryButton
              key={pick.ingredientId}
              className="pv-compact"
              disabled={isDisabled}
              onClick={() => select(pick.ingredientId, pick.ingredientName)}
            >
              Use {pick.ingredientName}
            </SecondaryButton>
          ))}
      </div>
    </>
  );
}
