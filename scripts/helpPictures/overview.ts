import type { HelpPicture } from "./picture";

export const overviewPictures: readonly HelpPicture[] = [];
