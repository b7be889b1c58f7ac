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

function cleanSharedLink(text: string): string {
  const link = text.trim().replace(/(?<![).,;!?])[).,;!?]+$/, "");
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
