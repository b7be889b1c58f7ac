import type { ReactNode } from "react";
import { SecondaryButton } from "../../../shell/ui";
import type { ProductFacts } from "../../products/productFacts";
import { StepFooter } from "../StepFooter";
import type { StepWork } from "../useStepWork";

/** What every step of a scanned package gets. */
export interface ProductStepProps {
  readonly groupId: string;
  readonly facts: ProductFacts;
  readonly work: StepWork;
  /** Where the way back leads. */
  readonly returnLabel: string;
  readonly onClose: () => void;
}

type ProductStepFooterProps = Pick<ProductStepProps, "work" | "returnLabel" | "onClose"> & {
  tick?: ReactNode;
  /** The button that leads on. */
  children: ReactNode;
};

export function ProductStepFooter({ work, returnLabel, onClose, tick, children }: ProductStepFooterProps) {
  return (
    <StepFooter>
      {tick}
      <div className="pv-footer-pair">
        <SecondaryButton disabled={work.isSaving} onClick={onClose}>
          {returnLabel}
        </SecondaryButton>
        {children}
      </div>
    </StepFooter>
  );
}
