import { Notice, PrimaryButton, SecondaryButton } from "../../../shell/ui";
import type { SlipLine } from "../../slips/slipLines";
import { StepFooter } from "../StepFooter";
import { LeftOutPricesNotice } from "./LeftOutPricesNotice";
import type { SlipStepProps } from "./slipStepProps";

type EndStepProps = SlipStepProps & {
  finishedElsewhere: SlipLine | undefined;
  hasNext: boolean;
  onNext: () => void;
};

/** No item is at hand: the slip is done, or what is left was put off, or somebody else has finished the one in view. */
export function EndStep({ slip, work, finishedElsewhere, hasNext, onNext, onClose }: EndStepProps) {
  const { lines, isComplete } = slip;
  return (
    <>
      {finishedElsewhere && (
        <Notice tone="info">
          {finishedElsewhere.item.description} was{" "}
          {finishedElsewhere.state === "stocked" ? "stocked by somebody else" : "kept on the receipt"} meanwhile.
        </Notice>
      )}
      {isComplete && (
        <Notice tone="success">
          {lines.every(({ state }) => state === "stocked")
            ? "All items are stocked. Select Finish till slip to close this completed trip."
            : "All items have been reviewed. Select Finish till slip to close this completed trip."}
        </Notice>
      )}
      {isComplete && <LeftOutPricesNotice slip={slip} work={work} />}
      {!isComplete && lines.some(({ state }) => state === "later") && <p>The remaining items are saved for later.</p>}
      <StepFooter>
        {isComplete ? (
          <PrimaryButton className="pv-large" disabled={work.isSaving} onClick={onClose}>
            Finish till slip
          </PrimaryButton>
        ) : (
          <div className="pv-footer-pair">
            <SecondaryButton disabled={work.isSaving} onClick={onClose}>
              Continue later
            </SecondaryButton>
            {hasNext && <PrimaryButton onClick={onNext}>Next item</PrimaryButton>}
          </div>
        )}
      </StepFooter>
    </>
  );
}
