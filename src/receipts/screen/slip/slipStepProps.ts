import type { StepWork } from "../useStepWork";
import type { TillSlip } from "./useTillSlip";

/** What every step of a till slip gets. */
export interface SlipStepProps {
  readonly slip: TillSlip;
  readonly work: StepWork;
  readonly onClose: () => void;
}
