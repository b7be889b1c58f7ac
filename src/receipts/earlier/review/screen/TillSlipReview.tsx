import { useEffect, useRef, useState } from "react";
import { ModalDialog, SecondaryButton } from "../../../../shell/ui";
import type { SlipTask } from "../checkSlip";
import { openSlip, type ReadingReport } from "../openSlip";
import { readReceivedSlip } from "../readSlip";
import { findSlipScan } from "../slipScans";
import type { SlipReview } from "../unfinishedReview";
import { ChooseSlipDialog } from "./ChooseSlipDialog";
import { ReviewSlipDialog } from "./ReviewSlipDialog";

export type TillSlipReviewProps = {
  task: SlipTask;
  currency: string;
  /** A slip that is under review already. */
  opened?: SlipReview | undefined;
  /** It came back after its page had ended. */
  formId?: string | undefined;
  /** Whether what is typed outlives the page. */
  isKept?: boolean;
  onClose: () => void;
  onConfirm: (review: SlipReview) => Promise<void>;
};

interface OpenReview {
  readonly review: SlipReview;
  readonly formId?: string | undefined;
  readonly report?: ReadingReport;
}

/** From the choice of a slip to the moment when it is confirmed. */
export function TillSlipReview({ task, currency, opened, formId, isKept = true, ...props }: TillSlipReviewProps) {
  const [open, setOpen] = useState<OpenReview | undefined>(opened && { review: opened, formId });
  const [isReading, setReading] = useState(false);
  const running = useRef<AbortController>(undefined);
  useEffect(() => () => running.current?.abort(), []);

  const choose = async (scanId: string) => {
    const scan = findSlipScan(scanId);
    if (!scan) return;
    const own = new AbortController();
    running.current = own;
    setReading(true);
    const read = await readReceivedSlip(scan, own.signal).catch(() => undefined);
    // Another slip may have been chosen meanwhile.
    if (!read || own.signal.aborted) return;
    const { slip, report } = openSlip(scan, read, task.trip, currency);
    const aim = task.purchase ? {} : { tripId: task.trip.id };
    setOpen({ review: { slip, original: slip, scanId, keptItems: [], ...aim }, report });
    setReading(false);
  };
  const goBack = () => {
    running.current?.abort();
    setReading(false);
    setOpen(undefined);
  };
  if (open) {
    const { review, report, formId: keptId } = open;
    return (
      <ReviewSlipDialog
        key={review.slip.id}
        {...props}
        task={task}
        opened={review}
        report={report}
        formId={keptId}
        isKept={isKept}
        onBack={goBack}
      />
    );
  }
  if (!isReading) return <ChooseSlipDialog onChoose={choose} onClose={props.onClose} />;
  return (
    <ModalDialog
      open
      title="Review Till Slip"
      onClose={props.onClose}
      footer={<SecondaryButton onClick={goBack}>Back to Received Scans</SecondaryButton>}
    >
      <div className="pv-notice" role="status" aria-busy="true">
        <span className="pv-button-spinner" aria-hidden="true" />
        <p>Your AI account reads the photos of this till slip.</p>
      </div>
    </ModalDialog>
  );
}
