import { layerPart, type PagePart } from "../pagePart";
import { isSameBuild } from "../release";
import { AppUpdateNotice } from "./AppUpdateNotice";
import { useWebVersionCheck, watchWebVersion } from "./webVersionCheck";

/**
 * Tells of a newer build on the server. All of this comes with the first page: once that build is there, the server may
 * no longer have files of this one.
 */
export const updatesPart: PagePart = {
  notices: [
    layerPart({
      id: "app-update",
      load: async () => ({ default: AppUpdateNotice }),
      useProps(page) {
        const { status, reloadNow } = useWebVersionCheck(page);
        // By the build, not the state: the notice stays in place while another check runs.
        const isDue = status.live !== null && !isSameBuild(status.current, status.live);
        return isDue ? { status, onReload: reloadNow } : null;
      },
    }),
  ],
  // Also a kitchen that can't be read learns of a build that may read it.
  services: [{ from: "device", load: async () => ({ default: watchWebVersion }) }],
};
