import { isVideoAddress } from "./video/videoLinks";

/** What another application shared with this one. */
export interface SharedPage {
  readonly title: string;
  readonly text: string;
  readonly url: string;
}

const SHARE_QUERY_KEYS = ["sharedCapture", "sharedProduct", "title", "text", "url"];

/** What the page's address brings from another application; nothing where it brings nothing. */
export function readSharedPage(query: string): SharedPage | undefined {
  const asked = new URLSearchParams(query);
  if (asked.get("sharedCapture") !== "1") return undefined;
  const read = (name: string) => (asked.get(name) ?? "").trim();
  return { title: read("title"), text: read("text"), url: read("url") };
}

/** The address without what was shared, so that a reload doesn't ask again. */
export function withoutSharedPage({ pathname, search }: Pick<Location, "pathname" | "search">): string {
  const query = new URLSearchParams(search);
  for (const name of SHARE_QUERY_KEYS) query.delete(name);
  return query.size > 0 ? `${pathname}?${query}` : pathname;
}

/** The page's query once the shared page is to be kept as a grocery product. */
export function asSharedProduct(page: SharedPage, search: string): string {
  const query = new URLSearchParams(search);
  for (const name of SHARE_QUERY_KEYS) query.delete(name);
  query.set("sharedProduct", "1");
  for (const [name, value] of Object.entries({ ...page, url: findSharedWebLink(page) })) {
    if (value) query.set(name, value);
  }
  return `?${query}`;
}

/** The link that was shared, or the first one in the text. A title holds none. */
export function findSharedWebLink({ text, url }: SharedPage): string {
  return cleanSharedLink(url) || cleanSharedLink(/https?:\/\/[^\s<>"']+/i.exec(text)?.[0] ?? "");
}

/** «soups.example/pea» within a text, but neither «2.5», «soup.jpg» nor the end of a mail address */
const BARE_LINK =
  /(?:^|[\s("'«])((?:[a-z\d-]+\.)+(?!jpe?g\b|png\b|pdf\b|html?\b)[a-z]{2,12}(?:[/?#]\S*)?)(?=$|[\s)"'»,;!?]|\.(?:\s|$))/i;

/** The link that a user has typed or pasted: alone, without its "https://", or in a text such as its title. */
export function findTypedWebLink(typed: string): string {
  const stated = findSharedWebLink({ title: "", text: typed, url: /\s/.test(typed.trim()) ? "" : typed });
  const [, bare = ""] = stated ? [] : (BARE_LINK.exec(typed) ?? []);
  return stated || (bare && cleanSharedLink(`https://${bare}`));
}

function cleanSharedLink(text: string): string {
  const shared = text.trim();
  const bare = shared.replace(/(?<![).,;!?])[).,;!?]+$/, "");
  // «…/Pancake_(American)» ends with its own bracket.
  const isOpen = shared[bare.length] === ")" && bare.lastIndexOf("(") > bare.lastIndexOf(")");
  const link = isOpen ? `${bare})` : bare;
  const url = URL.canParse(link) ? new URL(link) : undefined;
  return url && /^https?:$/.test(url.protocol) ? url.href : "";
}

/** The import of a shared page; nothing where it has no link. */
export function buildSharedRecipeImportRequest(page: SharedPage) {
  const link = findSharedWebLink(page);
  if (link === "") return undefined;
  const title = page.title ? { title: page.title } : {};
  return isVideoAddress(new URL(link))
    ? { sourceType: "youtube", sourceUrl: link, videoUrl: link, ...title }
    : { sourceType: "website", sourceUrl: link, pageUrl: link, ...title };
}
