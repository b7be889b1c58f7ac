import { connectionsPictures } from "./connections";
import { cookPictures } from "./cook";
import { homePictures } from "./home";
import { installSyncPictures } from "./installSync";
import { menuPictures } from "./menu";
import { overviewPictures } from "./overview";
import { pantryPictures } from "./pantry";
import type { HelpPicture } from "./picture";
import { recipesPictures } from "./recipes";
import { shopPictures } from "./shop";

/** The guide's pictures, by the chapter whose writer looks after them. Other chapters may show them as well. */
export const HELP_PICTURES = {
  overview: overviewPictures,
  connections: connectionsPictures,
  installSync: installSyncPictures,
  home: homePictures,
  pantry: pantryPictures,
  recipes: recipesPictures,
  cook: cookPictures,
  shop: shopPictures,
  menu: menuPictures,
} satisfies Record<string, readonly HelpPicture[]>;
