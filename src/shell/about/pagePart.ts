import { type PagePart, screenPart } from "../pagePart";
import { APP_RELEASE } from "../release";
import { checkForUpdates } from "../updates/updateCheck";
import { reloadNow } from "../updates/webVersionCheck";

export const aboutPart: PagePart = {
  screens: [
    screenPart({
      id: "about",
      load: () => import("./AboutScreen"),
      useProps: (page) => ({
        release: APP_RELEASE,
        onCheckForUpdates: () => checkForUpdates(page),
        onInstallUpdate: () => void reloadNow(page),
        onClose: () => page.goBack(),
      }),
    }),
  ],
};
