import { useState } from "react";
import { messageOf } from "../../../../base/errors";
import { readSettingsRecords } from "../../../../settings/settings";
import { readShoppingHistory } from "../../../../shopping/shoppingTrips";
import { withStoredData } from "../../../../storage/withStoredData";
import { cancelPurchase, previewPurchase } from "../../purchase/startPurchase";
import type { SlipTask } from "../checkSlip";
import { confirmPurchaseSlip, confirmSlip } from "../confirmSlip";
import type { ReviewAim } from "../reviewAim";
import { TillSlipReview } from "./TillSlipReview";

type EarlierSlipReviewProps = {
  aim: ReviewAim;
  onClose: (message?: string) => void;
  /** A trip has its slip. */
  onSaved: (tripId: string, message: string) => void;
};

const CANCELLED = "Till-slip scanning was cancelled. No purchase was saved and the Shopping list is unchanged.";

const NOT_CANCELLED = "This purchase could not be cancelled. It waits in Shop.";

/** The slip of an earlier version's trip, or of a purchase that begins with its slip. */
export default function EarlierSlipReview({ aim, onClose, onSaved }: EarlierSlipReviewProps) {
  const [task] = useState(() => findTask(aim));
  if (!task) return null;
  const { trip, purchase } = task;
  const form = aim.kind === "resumed" ? aim.form : undefined;
  const close = async () => {
    if (!purchase) return onClose();
    const cancelling = withStoredData(cancelPurchase);
    onClose(
      await cancelling.then(
        () => CANCELLED,
        (error) => messageOf(error, NOT_CANCELLED),
      ),
    );
  };
  return (
    <TillSlipReview
      task={task}
      currency={readSettingsRecords().merged.costingCurrency}
      opened={form?.content}
      formId={form?.id}
      onClose={close}
      onConfirm={async (review) => {
        if (purchase) {
          await withStoredData(() => confirmPurchaseSlip(review));
          return onClose();
        }
        const message = await withStoredData(() => confirmSlip(review));
        onSaved(trip.id, message);
      }}
    />
  );
}

function findTask(aim: ReviewAim): SlipTask | undefined {
  const tripId = aim.kind === "trip" ? aim.tripId : aim.kind === "resumed" ? aim.form.content.tripId : undefined;
  if (tripId) {
    const trip = readShoppingHistory().value.find(({ id }) => id === tripId);
    return trip && { trip };
  }
  const preview = previewPurchase();
  return preview && { trip: preview.trip, purchase: { weighed: preview.weighed } };
}
