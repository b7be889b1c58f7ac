/*
 * Opens the device status and waits until it reads Up to date, then returns the menu button, the
 * AI connections and the panel.
 */
import { button, type HelpPicture } from "./picture";

export const overviewPictures: readonly HelpPicture[] = [
  {
    src: "/help/01-device-status.png",
    async open(page) {
      await page.getByRole("button", { name: /Show device status/ }).click();
      const panel = page.getByRole("dialog", { name: "Device status" });
      await panel.getByRole("heading", { name: "Up to date" }).waitFor();
      return [button(page, "Open menu"), page.getByRole("group", { name: "AI connections" }), panel];
    },
  },
];
