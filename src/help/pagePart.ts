import { type PagePart, screenPart } from "../shell/pagePart";

export const helpPart: PagePart = {
  screens: [
    screenPart({
      id: "help",
      load: () => import("./screen/HelpScreen"),
      useProps: (page) => ({ onClose: (steps: number) => page.goBack(undefined, steps) }),
    }),
  ],
};
