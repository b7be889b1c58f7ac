import type { KeptValue } from "../../shell/kept";
import type { Page } from "../../shell/pagePart";
import { type HouseholdInvitation, parseJoinHouseholdLink } from "./pairingLink";

/** What the address has invited this device to. It waits in its field until the user joins. */
export const householdInvitation: KeptValue<HouseholdInvitation | null> = { initial: null };

/** Shows an invitation that comes with the address, and takes it out of there: a code is used once. */
export function followInvitations(page: Page): () => void {
  const follow = () => {
    const invitation = parseJoinHouseholdLink(location.hash);
    if (!invitation.pairingCode) return;
    history.replaceState(history.state, "", location.pathname + location.search);
    page.kept.set(householdInvitation, invitation);
    page.navigateToScreen("devices-sync");
  };
  window.addEventListener("hashchange", follow);
  follow();
  return () => window.removeEventListener("hashchange", follow);
}
