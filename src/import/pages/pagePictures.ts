import { isRecord, isText } from "../../base/guards";

/** A picture that a page names, and how wide it is where that can be told. */
export interface PagePicture {
  readonly address: string;
  readonly width?: number | undefined;
}

/** «soup-150x150.jpg», «soup.jpg?w=150» */
const WIDTH_IN_ADDRESS = /[-_](\d{2,4})x\d{2,4}(?=\.\w+(?:$|\?))|[?&](?:w|width|resize)=(\d{2,4})\b/i;
/** Pictures of unknown size are seldom the small ones. */
const USUAL_WIDTH = 800;

/** The pictures of a recipe as data for search engines name them: one address, a list, or things with an address. */
export function readStatedPictures(value: unknown): PagePicture[] {
  return [value].flat(2).flatMap((image) => {
    const address = isRecord(image) ? (image.url ?? image.contentUrl) : image;
    return isText(address) && address !== "" ? [{ address, width: readWidth(image) }] : [];
  });
}

function readWidth(image: unknown): number | undefined {
  const width = isRecord(image) ? image.width : undefined;
  return Number.parseInt(String(isRecord(width) ? width.value : width), 10) || undefined;
}

/** What is narrower would be blurred on a card. */
const NARROWEST = 300;

/**
 * The web address of the largest picture of a recipe; of those alike, the first. What else the page shows, such as its
 * website's logo, counts only where the recipe's own are tiny. Empty where none can be fetched.
 */
export function findPicture(own: readonly PagePicture[], others: readonly PagePicture[], base: string): string {
  const [first] = measurePictures(own, base);
  const largest = first && first.width >= NARROWEST ? first : measurePictures([...own, ...others], base)[0];
  return largest?.href ?? "";
}

/** The pictures that can be fetched, the widest first */
function measurePictures(pictures: readonly PagePicture[], base: string) {
  const found = pictures.flatMap(({ address, width }) => {
    const url = URL.canParse(address, base) ? new URL(address, base) : undefined;
    if (!url || !/^https?:$/.test(url.protocol)) return [];
    const [, inName, asked] = WIDTH_IN_ADDRESS.exec(address) ?? [];
    return { href: url.href, width: width ?? (Number(inName ?? asked) || USUAL_WIDTH) };
  });
  return found.toSorted((a, b) => b.width - a.width);
}
