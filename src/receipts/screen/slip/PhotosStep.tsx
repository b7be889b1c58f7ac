import { Pencil } from "lucide-react";
import { describePause, isBeingRead } from "../../../products/scans/readings";
import { Notice, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { cancelPhotoReading } from "../../processor";
import type { AutomaticShoppingTrip } from "../../receiptRecords";
import { nameSlipReader } from "../../slips/readingClaim";
import { startManualReceiptReview } from "../../slips/typeSlip";
import { ONLY_REFUNDS } from "../../text/slipTextRecords";
import { ReadingProgress } from "../ReadingProgress";
import { StepFooter } from "../StepFooter";
import { PhotoChoices } from "./PhotoChoices";
import { SlipPhotos } from "./SlipPhotos";
import type { SlipStepProps } from "./slipStepProps";

const WAITING = "This till slip waits to be read. Its photos are saved.";

type PhotosStepProps = SlipStepProps & { onTyping: (opened: AutomaticShoppingTrip) => void };

/** The slip's photos are read, or wait for a reader or for somebody who types them. */
export function PhotosStep({ slip, work, onClose, onTyping }: PhotosStepProps) {
  const { trip, photos, reading, readElsewhere } = slip;
  const { isSaving, run, say } = work;
  // Apart from the other savings, since nothing can be typed during those.
  const [isOpening, open] = useSaving();
  const isReading = isBeingRead(reading);
  const isRefund = !readElsewhere && reading?.error === ONLY_REFUNDS;
  const startTyping = () => {
    const opening = async () => {
      // What is typed would be in the way of what is read.
      if (isReading) await cancelPhotoReading(trip.id);
      await withStoredData(() => {
        nameSlipReader(trip.id, true);
        // The form is there before its opening is safe on the disk, and may be typed in by then.
        onTyping(startManualReceiptReview(trip.id));
      });
    };
    say("");
    run("Manual review could not be opened.", opening, open);
  };
  return (
    <>
      {isReading ? (
        <>
          <ReadingProgress reading={reading!} waiting={WAITING} onCancel={() => cancelPhotoReading(trip.id)} />
          <p className="pv-card-subtitle">You can continue capturing.</p>
        </>
      ) : isRefund ? (
        <Notice tone="info">{ONLY_REFUNDS}</Notice>
      ) : (
        <Notice tone={readElsewhere ? "info" : "warning"}>
          <strong>
            {readElsewhere
              ? `${readElsewhere} is reading this till slip. Its items appear here by themselves.`
              : "Till-slip reading paused. Your original photos are saved."}
          </strong>
          <p>
            {readElsewhere
              ? "Retry saved photos reads it here instead."
              : describePause(reading, "Have the saved photos read, or type what the slip says.")}
          </p>
        </Notice>
      )}
      <SlipPhotos photos={photos} />
      {!isReading && <PhotoChoices slip={slip} work={work} disabled={isOpening} />}
      <StepFooter>
        <div className="pv-footer-pair">
          <SecondaryButton disabled={isSaving} onClick={onClose}>
            Continue later
          </SecondaryButton>
          <PrimaryButton loading={isOpening} loadingLabel="Opening manual review…" onClick={startTyping}>
            <Pencil />
            Fill out manually
          </PrimaryButton>
        </div>
      </StepFooter>
    </>
  );
}
