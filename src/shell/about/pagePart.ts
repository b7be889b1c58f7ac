import { type PagePart, screenPart } from "../pagePart";
import { APP_RELEASE } from "../release";

export const aboutPart: PagePart = {
  screens: [
    screenPart({
      id: "about",
      load: () => import("./AboutScreen"),
      useProps: (page) => ({ release: APP_RELEASE, onClose: () => page.goBack() }),
    }),
  ],
};
