import { isAndroidApp } from "../../../shell/native/installedApp";
import type { Page } from "../../../shell/pagePart";
import { resumeForm } from "../../../shell/resumeForm";
import { readShoppingHistory } from "../../../shopping/shoppingTrips";
import { forgetForm, takeUpForm, type UnfinishedForm } from "../../../storage/unfinishedForms";
import { previewPurchase } from "../purchase/startPurchase";
import { reviewAim } from "./reviewAim";
import { isSlipReview, SLIP_REVIEW, type SlipReview } from "./unfinishedReview";

const ELSEWHERE =
  "Till-slip completion is available in the installed Android app. This computer keeps the Shopping list ready for synchronization.";
const EXPIRED = "The saved till-slip review expired. Open the Shopping trip and select Scan Till Slip to continue.";
const PURCHASE_GONE =
  "The saved Android purchase no longer matches the active Shopping list. Return to the list and start Purchased again; no purchase was recorded.";
const TRIP_GONE = "The Shopping trip of this till slip was removed. Its photos are kept among the received scans.";

/** A slip that was under review when its page ended, or left for a sign-in, comes back. `tell` shows why it can't. */
export async function resumeSlipReview(page: Page, hasReturned: boolean, tell: (message: string) => void) {
  if (!isAndroidApp()) return tell(ELSEWHERE);
  const open = (form: UnfinishedForm<SlipReview>) => {
    const { tripId, slip } = form.content;
    const trip = readShoppingHistory().value.find(({ id }) => id === tripId);
    // It was saved just before the page ended.
    if (trip?.tillSlips?.some(({ id }) => id === slip.id)) return forgetForm(form.id);
    const isThere = tripId ? trip : previewPurchase();
    if (!isThere) {
      forgetForm(form.id);
      return tell(tripId ? TRIP_GONE : PURCHASE_GONE);
    }
    if (page.route.getState().activeScreen !== "shop") page.navigateToScreen("shop");
    page.kept.set(reviewAim, { kind: "resumed", form });
  };
  if (!hasReturned) return resumeForm(page, SLIP_REVIEW, isSlipReview, open);
  // This window itself has left it.
  const form = await takeUpForm(SLIP_REVIEW, isSlipReview, () => true).catch(() => undefined);
  if (form) open(form);
  else tell(EXPIRED);
}
