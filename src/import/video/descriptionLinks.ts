/*
 * Pulls the web links out of a video's description and ranks them by how likely the page behind
 * each is to hold the written recipe. Each link first travels with its line, is then cleaned into
 * a plain address, and is scored on words from both. Different spellings of one address fall
 * together and keep their best score. The raw link goes to the scoring beside the cleaned one,
 * because cleaning takes off the redirect and the closing ellipsis that the scoring still looks
 * for.
 */
import { isVideoAddress, passesVideoSiteRedirect, readVideoSiteRedirect } from "./videoLinks";

/** A link as a video's description has it, with the line that it stands on. */
interface DescriptionLink {
  readonly link: string;
  readonly line: string;
}

export interface RankedLink {
  readonly url: string;
  readonly score: number;
}

export function findDescriptionLinks(description: string): DescriptionLink[] {
  return description.split(/\r\n|[\r\n]/).flatMap((line) => {
    // A match runs up to the next space, angle bracket or quote, so it may still end in a full
    // stop or a bracket. Those stay on here and come off in normalizeLink.
    const links = line.match(/https?:\/\/[^\s<>"']*/gi) ?? [];
    return links.map((link) => ({ link, line: line.trim() }));
  });
}

/** The links behind which the video's written recipe may stand, best first, and all others. */
export function rankDescriptionLinks(links: readonly DescriptionLink[]): {
  readonly likely: readonly RankedLink[];
  readonly other: readonly RankedLink[];
} {
  const best = new Map<string, RankedLink>();
  for (const { link, line } of links) {
    const url = normalizeLink(link);
    if (url === undefined) continue;
    const score = scoreLink(url, link, line);
    // The same address may stand on several lines, and only its highest score counts. At an equal
    // score the first one stays.
    if (score > (best.get(url)?.score ?? Number.NEGATIVE_INFINITY)) best.set(url, { url, score });
  }
  // At equal scores the longer address goes first.
  const ranked = [...best.values()].sort((a, b) => b.score - a.score || b.url.length - a.url.length);
  return { likely: ranked.filter(({ score }) => score > 0), other: ranked.filter(({ score }) => score <= 0) };
}

/**
 * Names are matched whole, so «si» goes while «size» stays.
 */
const TRACKING = /^(?:utm_.*|mc_.*|si|fbclid|gclid|igshid)$/i;

/** The address without what only tracks its readers, and without the video site's redirect around it. */
function normalizeLink(link: string, isWrapped = false): string | undefined {
  // The marks must go first, or a closing bracket would become part of the parsed address.
  const text = trimLinkPunctuation(link);
  const url = URL.canParse(text) ? new URL(text) : undefined;
  if (!url) return undefined;
  const target = isWrapped ? undefined : readVideoSiteRedirect(url);
  // Only one redirect is unwrapped, which ends the recursion after one step. A target that does
  // not parse is returned as trimmed text, and scoreLink then gives it -100.
  if (target !== undefined) return normalizeLink(target, true) ?? trimLinkPunctuation(target);
  url.hash = "";
  // The names are copied into an array first, because deleting from the live parameters while
  // walking them would skip some.
  for (const name of [...url.searchParams.keys()]) if (TRACKING.test(name)) url.searchParams.delete(name);
  return url.href;
}

/** The link without the punctuation of the sentence around it. */
function trimLinkPunctuation(link: string): string {
  return link
    .trim()
    .replace(/(?<![.,;:!?'"“”‘’[\])])[.,;:!?'"“”‘’[\])]+$/, "")
    .replace(/%E2%80%9D$/i, "")
    .replace(/(?<!…)…+$/, "")
    .trim();
}

/**
 * Adds up points, but an address that is ruled out gets -100 at once, so that no bonus can lift
 * it. With «Full recipe» on the line and the path «/recipes/creamy-lentil-soup», a short address
 * gets 50 + 25 + 10 = 85. The word «shop» on that line brings it down to 40.
 */
function scoreLink(address: string, link: string, line: string): number {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  if (!url || isBlockedHost(url) || isVideoAddress(url) || NO_RECIPE_PATH.test(url.pathname)) return -100;
  const text = `${line} ${address}`.toLowerCase();
  const path = url.pathname.toLowerCase();
  // Words are found inside longer ones too, and a list counts once however many of its words
  // occur.
  const has = (words: readonly string[]) => words.some((word) => text.includes(word));
  // A home page can gain at most 50 + 8 + 12 = 70, so its -80 keeps it out of the likely links. A
  // root address with «p» or «recipe» in its query names a single page and is spared.
  const isHomePage = path === "/" && !url.searchParams.has("p") && !url.searchParams.has("recipe");
  const reasons: readonly (readonly [applies: boolean, points: number])[] = [
    [has(LINK_RECIPE_PHRASES), 50],
    [LINK_PATH_RECIPE_WORDS.some((word) => path.includes(word)), 25],
    [path.split("/").filter(Boolean).length >= 2, 10],
    [address.length > 60, 8],
    [passesVideoSiteRedirect(link), 12],
    [has(LINK_NOISE_WORDS), -45],
    [looksTruncatedLink(link) || looksTruncatedLink(address), -50],
    [url.hostname.includes(NEWSLETTER_SERVICE), -100],
    [isHomePage, -80],
  ];
  return reasons.reduce((score, [applies, points]) => score + (applies ? points : 0), 0);
}

/** Whether a link was cut off where the description was shortened: «…/creamy-lentil-s» */
function looksTruncatedLink(link: string): boolean {
  const text = link.trim();
  if (/…|\.\.\./.test(text)) return true;
  const last = URL.canParse(text) ? new URL(text).pathname.split("/").filter(Boolean).at(-1) : undefined;
  // Without an ellipsis, only a last path part of up to eight characters that ends in a hyphen and
  // one letter counts: «soup-s» does, «vitamin-c» with nine does not.
  return last !== undefined && last.length <= 8 && /.-[a-z]$/i.test(last);
}

function isBlockedHost({ hostname }: URL): boolean {
  const host = hostname.toLowerCase().replace(/\.$/, "");
  return BLOCKED_LINK_HOSTS.some((blocked) =>
    blocked.endsWith(".") ? host.includes(blocked) : host === blocked || host.endsWith(`.${blocked}`),
  );
}

/**
 * Entries must be lower case, as they are compared with lower-case text. A trailing comma would
 * add an empty entry, which every text includes.
 */
const listOf = (words: string) => words.split(",").map((word) => word.trim());

const LINK_RECIPE_PHRASES = listOf(
  "recipe, get our, full recipe, print recipe, printable recipe, ingredients, method, directions",
);
const LINK_PATH_RECIPE_WORDS = listOf(`
  recipe, one-pot, creamy, lentil, lentils, sweet-potato, sweet-potatoes, dough, cake, bread, soup, stew, curry, pasta,
  sauce, chicken, vegan`);

const NEWSLETTER_SERVICE = "substack";
/** What stands around links to anything but a recipe. */
const LINK_NOISE_WORDS = listOf(`
  buy, winning, whisk, baking sheet, tongs, dutch oven, wire rack, knife, knives, equipment, kitchen tools, products,
  product, used in this video, warranty, free shipping, subscribe, newsletter, affiliate, shop, store, support, legal,
  privacy, terms, studio, channel, comment, comments, timestamp, instagram, facebook, twitter, pinterest, tiktok, vimeo,
  ${NEWSLETTER_SERVICE}, amazon`);

/** Sites that hold no recipes. One that ends with a full stop is blocked in every country. */
const BLOCKED_LINK_HOSTS = listOf(`
  amazon., amzn.to, ${NEWSLETTER_SERVICE}.com, instagram.com, facebook.com, fb.me, x.com, pinterest.com, tiktok.com,
  vimeo.com, apps.apple.com, play.google.com, twitter.com, wa.me, epidemicsound.com, artlist.io, audiojungle.net,
  bensound.com, creativecommons.org, maps.app.goo.gl`);

/**
 * Matches a whole part of the path at any depth: «/products/whisk» is ruled out,
 * «/products-we-love» is not.
 */
const NO_RECIPE_PATH = new RegExp(
  `/(?:${[
    "apps?|about|contact|collections?|special-collections|categorie|categories|tags?|topics?|search|channels?",
    "playlists?|videos?|products?|shop|store|privacy|terms",
  ].join("|")})(?:/|$)`,
  "i",
);
