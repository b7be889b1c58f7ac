import type { KeptValue } from "../../shell/kept";
import type { Page } from "../../shell/pagePart";
import { type HouseholdInvitation, parseJoinHouseholdLink } from "./pairingLink";

/** What the address has invited this device to. It waits in its field until the user joins. */
export const householdInvitation: KeptValue<HouseholdInvitation | null> = { initial: null };

/**
 * Shows an invitation that comes with the address, and takes it out of there: a code is used once. A device of a
 * household is told why it can't join another.
 */
export function followInvitations(page: Page): () => void {
  const follow = () => {
    const invitation = parseJoinHouseholdLink(location.hash);
    if (!invitation.pairingCode) return;
    history.replaceState(history.state, "", location.pathname + location.search);
    page.kept.set(householdInvitation, invitation);
    if (page.device.getState().linkedHouseholdId) page.navigateToScreen("devices-sync");
    else page.setSetupOpen(true);
  };
  window.addEventListener("hashchange", follow);
  follow();
  return () => window.removeEventListener("hashchange", follow);
}
