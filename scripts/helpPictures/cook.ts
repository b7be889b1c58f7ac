import { button, type HelpPicture, openScreen } from "./picture";

export const cookPictures: readonly HelpPicture[] = [
  // The start screen shows it as well.
  {
    src: "/help/06-cook.png",
    scale: 1,
    async open(page) {
      await openScreen(page, "Recipes");
      await page.locator(".pv-recipe-card", { hasText: "Lentil and tomato curry" }).click();
      await button(page.getByRole("dialog"), "Cook").click();
    },
  },
];
