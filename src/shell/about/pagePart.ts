import { type PagePart, screenPart } from "../pagePart";
import { APP_RELEASE } from "../release";
import { useUpdateCheck } from "../updates/updateCheck";

export const aboutPart: PagePart = {
  screens: [
    screenPart({
      id: "about",
      load: () => import("./AboutScreen"),
      useProps: (page) => ({
        release: APP_RELEASE,
        updates: useUpdateCheck(page),
        onClose: () => page.goBack(),
      }),
    }),
  ],
};
