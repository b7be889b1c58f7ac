import { useStore } from "zustand";
import { type PagePart, screenPart } from "../shell/pagePart";

export const pricesPart: PagePart = {
  screens: [
    screenPart({
      id: "prices-costs",
      load: () => import("./screen/PricesCostsScreen"),
      useProps: (page) => ({
        dateTrackingEnabled: useStore(page.data, (data) => data.settings.pantryDateTrackingEnabled),
        onReturn: () => page.goBack(),
      }),
    }),
  ],
};
