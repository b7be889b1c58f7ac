/** Where reports go. Empty unless the build is given one: then nothing on the page speaks of mail. */
export const SUPPORT_EMAIL_ADDRESS = import.meta.env?.VITE_SUPPORT_EMAIL_ADDRESS?.trim() ?? "";
