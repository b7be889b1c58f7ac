import { useState } from "react";
import { ReviewSlipDialog } from "../../receipts/earlier/review/screen/ReviewSlipDialog";
import { INVALID_TILL_SLIP, TILL_SLIP_REVIEW_FIXTURE_RECEIPT, TILL_SLIP_REVIEW_FIXTURE_TRIP } from "../tillSlip";
import { PlainDevPage } from "./DevPage";

const TASK = { trip: TILL_SLIP_REVIEW_FIXTURE_TRIP };

/** The review of a fixed slip, of which nothing is kept. `?invalid=1` has one row more. */
export default function TillSlipReviewFixtureScreen() {
  const [opened] = useState(() => {
    const isInvalid = new URLSearchParams(location.search).get("invalid") === "1";
    const slip = isInvalid ? INVALID_TILL_SLIP : TILL_SLIP_REVIEW_FIXTURE_RECEIPT;
    return { slip, original: slip, keptItems: [] };
  });
  const stay = () => undefined;
  return (
    <PlainDevPage>
      <h1>Provendi Help Capture</h1>
      <ReviewSlipDialog
        task={TASK}
        opened={opened}
        isKept={false}
        onBack={stay}
        onClose={stay}
        onConfirm={async () => undefined}
      />
    </PlainDevPage>
  );
}
