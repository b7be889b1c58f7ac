import type { HelpPicture } from "./picture";

export const pantryPictures: readonly HelpPicture[] = [];
