import type { HelpPicture } from "./picture";

export const homePictures: readonly HelpPicture[] = [];
