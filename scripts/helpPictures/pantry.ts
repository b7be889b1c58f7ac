import { type HelpPicture, openScreen } from "./picture";

export const pantryPictures: readonly HelpPicture[] = [
  // The start screen shows it as well.
  {
    src: "/help/02-pantry.png",
    scale: 1,
    open: (page) => openScreen(page, "Pantry"),
  },
];
