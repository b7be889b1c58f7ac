import type { HelpPicture } from "./picture";

export const installSyncPictures: readonly HelpPicture[] = [];
