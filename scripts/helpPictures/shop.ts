import type { HelpPicture } from "./picture";

export const shopPictures: readonly HelpPicture[] = [];
