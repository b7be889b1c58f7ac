import { PrimaryButton } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { saveProductDetails } from "../../products/editProduct";
import { checkProductEntry, type ProductEntry, toProductDetails } from "../../products/productEntry";
import { findMissingFact } from "../../products/productFacts";
import { ProductFields } from "./ProductFields";
import { ProductStepFooter, type ProductStepProps } from "./ProductStepFooter";

type FormStepProps = ProductStepProps & {
  entry: ProductEntry;
  /** Somebody has begun to type, or wants to. */
  isTyping: boolean;
  onChange: (entry: ProductEntry | undefined) => void;
  onSaved: () => void;
};

/** What a package is and how much it holds is filled out. */
export function FormStep({ groupId, facts, entry, isTyping, onChange, onSaved, ...shared }: FormStepProps) {
  const { isSaving, run } = shared.work;
  const missing = findMissingFact(facts);
  const save = () =>
    run("Product details could not be saved. Your photos are kept.", async () => {
      const details = toProductDetails(entry, facts);
      await withStoredData(() => saveProductDetails(groupId, details, { replaceBarcode: entry.replacesBarcode }));
      onSaved();
    });
  return (
    <>
      <p ref={showTop} className="pv-card-subtitle">
        {isTyping ? "Enter the product details. Your photos are kept." : missing}
      </p>
      <ProductFields
        facts={facts}
        entry={entry}
        onChange={onChange}
        onCancel={isTyping && !missing ? () => onChange(undefined) : undefined}
      />
      <ProductStepFooter {...shared}>
        <PrimaryButton
          loading={isSaving}
          loadingLabel="Saving product details…"
          disabled={!checkProductEntry(entry, facts.barcode).isComplete}
          onClick={save}
        >
          Continue to Stock Product
        </PrimaryButton>
      </ProductStepFooter>
    </>
  );
}

/** The form begins where its reader does, however far the page before was scrolled. */
const showTop = (top: Element | null) => top?.closest(".pv-dialog-body")?.scrollTo(0, 0);
