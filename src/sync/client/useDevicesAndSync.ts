import { useStore } from "zustand";
import { useKept } from "../../shell/kept";
import type { Page } from "../../shell/pagePart";
import { useUpdateCheck } from "../../shell/updates/updateCheck";
import { useWebVersionCheck } from "../../shell/updates/webVersionCheck";
import { householdInvitation } from "./invitation";
import type { DevicesAndSyncProps } from "./screen/DevicesAndSync";

/** Devices & Sync is a screen of its own and a group of Settings. */
export function useDevicesAndSync(page: Page): DevicesAndSyncProps {
  const [invitation, setInvitation] = useKept(page, householdInvitation);
  const { status: release } = useWebVersionCheck(page);
  return {
    profile: useStore(page.device),
    status: useStore(page.data, (data) => data.syncStatus),
    openCode: useStore(page.data, (data) => data.openPairingCode),
    release,
    invitation,
    updates: useUpdateCheck(page),
    onRunSetup: () => page.setSetupOpen(true),
    onInvitationUsed: () => setInvitation(null),
  };
}
