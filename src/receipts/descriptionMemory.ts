import { collapseSpaces } from "../base/text";

/** What the words of a slip have meant at a shop is remembered under this. */
export function descriptionMemoryKey(shopName: string | undefined, description: string): string {
  return `${(shopName ?? "").trim().toLowerCase()}:${collapseSpaces(description).toLowerCase()}`;
}
