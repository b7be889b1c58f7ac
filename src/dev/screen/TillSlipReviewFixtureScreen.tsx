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
  /** Leaving the review begins it anew. */
  const [turn, setTurn] = useState(0);
  const beginAnew = () => setTurn(turn + 1);
  return (
    <PlainDevPage>
      <h1>Provendi Help Capture</h1>
      <ReviewSlipDialog
        key={turn}
        task={TASK}
        opened={opened}
        isKept={false}
        onBack={beginAnew}
        onClose={beginAnew}
        onConfirm={async () => undefined}
      />
    </PlainDevPage>
  );
}
