import type { HelpPicture } from "./picture";

export const cookPictures: readonly HelpPicture[] = [];
