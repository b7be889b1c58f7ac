/**
 * Builds two web app manifests as plain objects, from small helpers for icons and shortcuts. The
 * earlier one spreads the current one, so a change to icons, shortcuts or the share target reaches
 * both, while the four fields after the spread stay separate. Browsers tell installed applications
 * apart by `id`, so neither `id` may change. The description here also serves the main document's
 * head.
 */
export const PAGE_DESCRIPTION =
  "Provendi connects your saved recipes with the ingredients you have, then helps you shop, scale, and cook.";

/**
 * The size is only declared, not measured: 192 gives "192x192", and the picture has to match it.
 */
const png = (name: string, size: number, purpose: string) => ({
  src: `/icons/${name}.png`,
  sizes: `${size}x${size}`,
  type: "image/png",
  purpose,
});
/**
 * Shared by the manifest's icon list and its shortcuts.
 */
const HOME_SCREEN_ICON = png("provendi-chef-hat-192", 192, "any");

/**
 * `screen` enters the query unescaped, so it must be plain: "cook" gives `/framework?screen=cook`.
 */
const shortcut = (name: string, screen: string) => ({
  name,
  url: `/framework?screen=${screen}`,
  icons: [HOME_SCREEN_ICON],
});

/** Makes the page installable. */
export const WEB_MANIFEST = {
  name: "Provendi AI",
  short_name: "Provendi AI",
  id: "/provendi-ai",
  description: "Provendi AI: the complete kitchen workflow, with automatic AI recognition and stocking.",
  start_url: "/framework",
  scope: "/",
  display: "standalone",
  share_target: {
    action: "/framework/share",
    method: "GET",
    enctype: "application/x-www-form-urlencoded",
    params: { title: "title", text: "text", url: "url" },
  },
  launch_handler: { client_mode: "navigate-existing" },
  background_color: "#fff8ef",
  theme_color: "#287357",
  orientation: "any",
  icons: [
    HOME_SCREEN_ICON,
    png("provendi-chef-hat-512", 512, "any"),
    png("provendi-chef-hat-maskable-512", 512, "maskable"),
    { src: "/icons/icon.svg", sizes: "any", type: "image/svg+xml" },
  ],
  shortcuts: [shortcut("Home", "dashboard"), shortcut("Cook", "cook"), shortcut("Shop", "shop")],
};

/** Applications installed from earlier releases still ask for this one. */
export const EARLIER_WEB_MANIFEST = {
  ...WEB_MANIFEST,
  name: "Provendi",
  short_name: "Provendi",
  id: "/framework",
  description: PAGE_DESCRIPTION,
};
