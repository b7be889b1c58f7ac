import type { HelpPicture } from "./picture";

export const menuPictures: readonly HelpPicture[] = [];
