// The page asks its server to forget this browser. No link or foreign page can send this header.
export const ERASE_GUARD_HEADER = "X-Provendi-Erase";
export const ERASE_CONFIRMATION = "erase-this-device";
