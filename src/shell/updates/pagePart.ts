import { useKept } from "../kept";
import { isInsideApp } from "../native/installedApp";
import { nativeUpdates } from "../native/updates/nativeUpdates";
import { layerPart, type PagePart } from "../pagePart";
import { isSameBuild } from "../release";
import { AppUpdateNotice } from "./AppUpdateNotice";
import { useWebVersionCheck, watchWebVersion } from "./webVersionCheck";

/**
 * Tells of a newer build on the server, or of a newer app around the page, which goes first. What is said of a build
 * comes with the first page: once the next one is there, the server may no longer have files of this one.
 */
export const updatesPart: PagePart = {
  notices: [
    layerPart({
      id: "native-update",
      load: () => import("../native/updates/NativeUpdateNotice"),
      useProps(page) {
        const [updates] = useKept(page, nativeUpdates);
        return updates.status.state === "update-available" ? { updates } : null;
      },
    }),
    layerPart({
      id: "app-update",
      load: async () => ({ default: AppUpdateNotice }),
      useProps(page) {
        const { status, reloadNow } = useWebVersionCheck(page);
        const [native] = useKept(page, nativeUpdates);
        // By the build, not the state: the notice stays in place while another check runs.
        const isDue = status.live !== null && !isSameBuild(status.current, status.live);
        return isDue && native.status.state !== "update-available" ? { status, onReload: reloadNow } : null;
      },
    }),
  ],
  services: [
    // Also a kitchen that can't be read learns of a build that may read it.
    { from: "device", load: async () => ({ default: watchWebVersion }) },
    {
      from: "device",
      load: async () => (isInsideApp() ? import("../native/updates/watchNativeUpdates") : { default: () => undefined }),
    },
  ],
};
