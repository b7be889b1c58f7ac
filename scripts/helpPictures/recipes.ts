import { type HelpPicture, openScreen } from "./picture";

export const recipesPictures: readonly HelpPicture[] = [
  // The start screen shows it as well.
  {
    src: "/help/04-recipes.png",
    scale: 1,
    open: (page) => openScreen(page, "Recipes"),
  },
];
