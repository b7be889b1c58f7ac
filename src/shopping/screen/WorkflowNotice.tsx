import { useId, useState } from "react";
import { aiReadiness } from "../../ai/connections/readinessStatus";
import { withStoredData } from "../../storage/withStoredData";
import { dismissWorkflowNotice, isWorkflowNoticeDismissed, type ShoppingMode } from "../workflowNotice";

/** What "Purchased" will do, until somebody has read it. */
export function WorkflowNotice({ mode }: { mode: ShoppingMode }) {
  const [isDismissed, setDismissed] = useState(() => isWorkflowNoticeDismissed(mode));
  // Text that grew once the account is known would push away the button that somebody is about to tap.
  const [canRead] = useState(() => aiReadiness.getState().status === "connected");
  const textId = useId();
  if (isDismissed) return null;
  return (
    <button
      type="button"
      className="pv-notice pv-tone-info pv-shop-workflow"
      aria-label="Dismiss automatic shopping workflow guidance"
      aria-describedby={textId}
      onClick={() => {
        setDismissed(true);
        // It only comes again where this can't be stored.
        withStoredData(() => dismissWorkflowNotice(mode)).catch(() => undefined);
      }}
    >
      <span id={textId}>
        <strong>Purchased → photograph till slip → pantry stocked automatically</strong>
        {canRead && "AI saves clear items, then asks for weight labels and unresolved products one at a time. "}
        Originals stay with your trip.{" "}
        <span className="pv-shop-dismiss">
          <b>Dismiss</b> after reading.
        </span>
      </span>
    </button>
  );
}
