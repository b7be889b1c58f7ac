/** A product's page that another application shared. */
export interface SharedProduct {
  readonly name: string;
  readonly url: string;
}

/** What the page's address brings of a product; nothing where it brings none. */
export function readSharedProduct(query: string): SharedProduct | undefined {
  const asked = new URLSearchParams(query);
  if (asked.get("sharedProduct") !== "1") return undefined;
  const read = (name: string) => (asked.get(name) ?? "").trim();
  const text = read("text");
  return { name: nameOfPage(read("title")), url: read("url") || (/^https?:\/\//i.test(text) ? text : "") };
}

/** Titles go like "Fresh Milk 2 L Buy - The Shop". */
function nameOfPage(title: string): string {
  const [name = ""] = title.split(/\s+[|–—-]\s+/);
  const words = name.split(/\s+/).filter(Boolean);
  return words.slice(0, words.findLastIndex((word) => !/^(?:buy|shop|online)$/i.test(word)) + 1).join(" ");
}
