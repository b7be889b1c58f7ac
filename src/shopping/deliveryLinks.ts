/** Stands in a search address for the name of the product. */
export const PLACEHOLDER = "{query}";

/** A web address as it was typed, with a scheme; empty for anything else. */
export function sanitizeDeliveryUrl(text: string): string {
  const typed = text.trim();
  const hasWebScheme = /^https?:\/\//i.test(typed);
  // "localhost:3000" can't be told from a scheme either.
  if (typed === "" || (!hasWebScheme && /^[a-z][a-z\d+.-]*:/i.test(typed))) return "";
  const address = hasWebScheme ? typed : `https://${typed}`;
  if (!URL.canParse(address)) return "";
  const { protocol, hostname } = new URL(address);
  return /^https?:$/.test(protocol) && hostname !== "" ? address : "";
}

/** A search address that has `{query}` where the product's name goes, which may not be part of the host; or empty. */
export function sanitizeSearchUrlTemplate(text: string): string {
  if (!text.includes(PLACEHOLDER)) return "";
  const marker = "provendi-search-query";
  const address = sanitizeDeliveryUrl(text.replaceAll(PLACEHOLDER, marker));
  if (address === "") return "";
  const { hostname, username, password } = new URL(address);
  if ([hostname, username, password].some((part) => part.includes(marker))) return "";
  return address.replaceAll(marker, PLACEHOLDER);
}
