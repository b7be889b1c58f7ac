/** Plays a video without telling its host more than it has to know. */
const EMBEDDING_ORIGIN = "https://www.youtube-nocookie.com";

const SHORT_HOST = "youtu.be";
const HOSTS: ReadonlySet<string> = new Set([
  "youtube.com",
  "www.youtube.com",
  "m.youtube.com",
  "music.youtube.com",
  SHORT_HOST,
  "youtube-nocookie.com",
  "www.youtube-nocookie.com",
]);

const PLAYER = { autoplay: 1, controls: 1, fs: 1, iv_load_policy: 3, playsinline: 0, rel: 0 };

/** The address under which a page can show the video of a link; empty for a link that leads elsewhere. */
export function buildRecipeVideoEmbedUrl(link: string): string {
  const id = findVideoId(link.trim());
  if (!id) return "";
  const options = Object.entries(PLAYER).map(([name, value]) => `${name}=${value}`);
  return `${EMBEDDING_ORIGIN}/embed/${id}?${options.join("&")}`;
}

/** An address that a text holds without "https://". */
const BARE_ADDRESS = /(?<![\w.-])(?:[\w-]+\.)*(?:youtube(?:-nocookie)?\.com|youtu\.be)\/\S+/i;

function findVideoId(link: string): string | undefined {
  const address = URL.canParse(link) ? link : `https://${BARE_ADDRESS.exec(link)?.[0] ?? ""}`;
  if (!URL.canParse(address)) return undefined;
  const { hostname, pathname, searchParams } = new URL(address);
  if (!HOSTS.has(hostname)) return undefined;
  const [first, second] = pathname.split("/").filter(Boolean);
  const isPlayer = /^(?:shorts|embed|live)$/i.test(first ?? "");
  const candidates = hostname === SHORT_HOST ? [first] : [searchParams.get("v"), isPlayer ? second : undefined];
  return candidates.map((id) => id?.trim() ?? "").find((id) => /^[\w-]{6,}$/.test(id));
}
