export type SuggestionPlacement = { readonly side: "above" | "below"; readonly maxHeight: number };

type Surroundings = {
  readonly fieldTop: number;
  readonly fieldBottom: number;
  /** The part of the page that can be seen between header and navigation. */
  readonly top: number;
  readonly bottom: number;
  /** The height of the whole list, were there room for it. */
  readonly listHeight: number;
};

const GAP = 8;
const TALLEST = 360;

/** Puts a suggestion list below its field, or above where only that side has the room. */
export function placeSuggestions(
  { fieldTop, fieldBottom, top, bottom, listHeight }: Surroundings,
  tallest = TALLEST,
): SuggestionPlacement {
  const below = Math.max(0, bottom - fieldBottom - GAP);
  const above = Math.max(0, fieldTop - top - GAP);
  const wanted = Math.min(tallest, listHeight);
  const side = below < wanted && above > below ? "above" : "below";
  const room = side === "above" ? above : below;
  return { side, maxHeight: Math.max(1, Math.floor(Math.min(wanted, room))) };
}
