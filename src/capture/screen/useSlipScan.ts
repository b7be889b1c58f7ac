import { createTillSlip, MOST_SLIP_PAGES, type NewTillSlip } from "../../receipts/slips/createSlip";
import { usePageScan } from "./usePageScan";

/** The sections of one till slip, until they are kept with a purchase. */
export function useSlipScan(shop: NewTillSlip["shop"]) {
  return usePageScan("receipt", {
    limit: MOST_SLIP_PAGES,
    failure: "The till slip could not be saved. Your photos are still here. Try the action again.",
    submit: async (_id, photos) => (await createTillSlip({ photos, shop })).id,
  });
}
