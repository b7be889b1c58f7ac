import type { HelpPicture } from "./picture";

export const recipesPictures: readonly HelpPicture[] = [];
