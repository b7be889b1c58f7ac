import { isRecord, isText, type PlainRecord, parseJson } from "../../base/guards";

const PREFIX = "provendi-product-details:";
export const PRODUCT_DETAILS_PREFIX_V2 = `${PREFIX}v2:`;
/** Earlier releases wrote this one. It holds the ingredient and the size alone. */
export const PRODUCT_DETAILS_PREFIX_V1 = `${PREFIX}v1:`;
export const LONGEST_DETAILS_TEXT = 12_000;

/** The members that a details text holds, in whatever state they are. Nothing for a text that is none. */
export function readDetailsMembers(text: unknown): PlainRecord | "damaged" | undefined {
  if (!isText(text) || !text.startsWith(PREFIX)) return undefined;
  const prefix = [PRODUCT_DETAILS_PREFIX_V2, PRODUCT_DETAILS_PREFIX_V1].find((known) => text.startsWith(known));
  const members = prefix && text.length <= LONGEST_DETAILS_TEXT ? parseJson(text.slice(prefix.length)) : undefined;
  return isRecord(members) ? members : "damaged";
}
