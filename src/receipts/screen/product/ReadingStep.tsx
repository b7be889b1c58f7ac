import { PrimaryButton } from "../../../shell/ui";
import { ProductStepFooter, type ProductStepProps } from "./ProductStepFooter";

/** Nobody can say yet what a package is or how much it holds. Its progress stands above. */
export function ReadingStep(props: ProductStepProps) {
  return (
    <ProductStepFooter {...props}>
      <PrimaryButton disabled>Stock Product</PrimaryButton>
    </ProductStepFooter>
  );
}
