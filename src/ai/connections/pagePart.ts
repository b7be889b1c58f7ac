import { useStore } from "zustand";
import type { HouseholdSyncPreference } from "../../device/syncPreference";
import { saveHouseholdSyncPreference } from "../../settings/settings";
import { type PagePart, screenPart } from "../../shell/pagePart";
import { withStoredData } from "../../storage/withStoredData";
import { AiConnectionHeaderStatus } from "./screen/AiConnectionHeaderStatus";

const saveSyncPreference = (preference: HouseholdSyncPreference) =>
  withStoredData(() => saveHouseholdSyncPreference(preference));

export const connectionsPart: PagePart = {
  marks: [{ place: "end", Mark: AiConnectionHeaderStatus }],
  screens: [
    screenPart({
      id: "account-connections",
      load: () => import("./screen/AccountConnectionsScreen"),
      needs: ["syncStatus"],
      useProps: (page) => ({
        openedFor: useStore(page.route, (route) => route.initialConnectionService),
        household: {
          profile: useStore(page.device),
          status: useStore(page.data, (data) => data.syncStatus),
          preference: useStore(page.data, (data) => data.settings.householdSyncPreference),
          onPreferenceChange: saveSyncPreference,
          onOpenDevicesAndSync: () => page.navigateToScreen("devices-sync"),
          onRunSetup: () => page.setSetupOpen(true),
        },
        onClose: () => page.goBack(),
      }),
    }),
  ],
  services: [
    { from: "interactive", load: () => import("./readiness") },
    { from: "interactive", load: () => import("./watchDriveReader") },
  ],
  erase: () => import("./eraseAccounts"),
};
