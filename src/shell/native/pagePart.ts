/*
 * Registers the notice about waiting recipes and the device service that opens them, each loaded
 * by dynamic import.
 */
import { useKept } from "../kept";
import { layerPart, type PagePart } from "../pagePart";
import { hearSentRecipes, importQueueNotice } from "./recipes/sentRecipes";

/** What the page does for the app around it. */
export const nativePart: PagePart = {
  notices: [
    layerPart({
      id: "sent-recipe",
      load: () => import("./recipes/SentRecipeNotice"),
      useProps: (page) => useKept(page, importQueueNotice)[0],
    }),
  ],
  services: [
    {
      from: "device",
      // Listening starts here, before the queue's module loads; without a webview the service does
      // nothing.
      load: async () => (hearSentRecipes() ? import("./recipes/openSentRecipes") : { default: () => undefined }),
    },
  ],
};
