/** The hosts of the video site. */
const SITE = "youtube.com";
const SHORT_LINK_HOST = "youtu.be";
const EMBED_SITE = "youtube-nocookie.com";
const VIDEO_HOSTS: ReadonlySet<string> = new Set([
  SITE,
  `www.${SITE}`,
  `m.${SITE}`,
  `music.${SITE}`,
  SHORT_LINK_HOST,
  EMBED_SITE,
  `www.${EMBED_SITE}`,
]);
const REDIRECTING_HOSTS: ReadonlySet<string> = new Set([SITE, `www.${SITE}`, `m.${SITE}`]);

/** An address of one of the site's seven hosts. */
export function isVideoAddress(url: URL): boolean {
  return VIDEO_HOSTS.has(url.hostname.toLowerCase());
}

/** An address anywhere on the site, where no written recipe stands. */
export function isOnVideoSite({ hostname }: URL): boolean {
  return [SITE, SHORT_LINK_HOST, EMBED_SITE].some((site) => hostname === site || hostname.endsWith(`.${site}`));
}

/** Where a link of the site's own redirect page leads; nothing for any other address. */
export function readVideoSiteRedirect(url: URL): string | undefined {
  if (url.pathname !== "/redirect" || !REDIRECTING_HOSTS.has(url.hostname)) return undefined;
  return url.searchParams.get("q") || url.searchParams.get("url") || undefined;
}

export function passesVideoSiteRedirect(link: string): boolean {
  return link.toLowerCase().includes(`${SITE}/redirect`);
}

/** The video that an address shows, whichever of its forms it has. */
export function readVideoId(address: string): string | undefined {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  if (!url || !isVideoAddress(url)) return undefined;
  const [first = "", second = ""] = url.pathname.split("/").filter(Boolean);
  const isNamedInPath = ["shorts", "live", "embed", "v"].includes(first);
  const id = url.hostname === SHORT_LINK_HOST ? first : isNamedInPath ? second : url.searchParams.get("v");
  return id && /^[\w-]{6,20}$/.test(id) ? id : undefined;
}

/** The page of a video, built from its id alone. */
export function getVideoPageAddress(id: string): string {
  return `https://www.${SITE}/watch?v=${encodeURIComponent(id)}&hl=en`;
}
