/** Where the browser extension can be installed from. Builds that name no address know nothing of it. */
export const CLIPWELL_INSTALL_ADDRESS = import.meta.env?.VITE_CLIPWELL_URL?.trim() ?? "";
