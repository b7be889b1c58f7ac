import { useStore } from "zustand";
import { type PagePart, screenPart } from "../../shell/pagePart";
import { AiConnectionHeaderStatus } from "./screen/AiConnectionHeaderStatus";

export const connectionsPart: PagePart = {
  marks: [{ place: "end", Mark: AiConnectionHeaderStatus }],
  screens: [
    screenPart({
      id: "account-connections",
      load: () => import("./screen/AccountConnectionsScreen"),
      useProps: (page) => ({
        openedFor: useStore(page.route, (route) => route.initialConnectionService),
        household: {
          profile: useStore(page.device),
          status: useStore(page.data, (data) => data.syncStatus),
          onOpenDevicesAndSync: () => page.navigateToScreen("devices-sync"),
        },
        onClose: () => page.goBack(),
      }),
    }),
  ],
  services: [{ from: "interactive", load: () => import("./readiness") }],
};
