/*
 * Pictures the start screen as it comes up, with nothing opened, and lists the controls on it.
 */
import type { Page } from "playwright-core";
import { button, type HelpPicture } from "./picture";

/**
 * Patterns that are bound only at the end leave room for a count before the name.
 */
const group = (page: Page, name: RegExp) => page.locator(".pv-counts").getByRole("button", { name });

export const homePictures: readonly HelpPicture[] = [
  {
    src: "/help/01-overview-home.png",
    open: () => {},
    controls: (page) => [
      button(page, "Open menu"),
      page.getByPlaceholder("Search recipes, ingredients, categories..."),
      group(page, /Enough$/),
      page.getByLabel("Cooking for"),
      group(page, /Ready Now$/),
      page.locator(".pv-recipe-card").first(),
      button(page, "Recipes"),
    ],
  },
];
