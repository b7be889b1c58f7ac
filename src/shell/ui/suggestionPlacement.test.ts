import { expect, test } from "vitest";
import { placeSuggestions } from "./suggestionPlacement";

// The field is 48 px high; `below` and `above` are what remains after the gap of 8 px on each side.
test.each([
  { below: 500, above: 500, listHeight: 250, side: "below", maxHeight: 250 },
  { below: 100, above: 300, listHeight: 250, side: "above", maxHeight: 250 },
  { below: 100, above: 80, listHeight: 250, side: "below", maxHeight: 100 },
  { below: 100, above: 100, listHeight: 250, side: "below", maxHeight: 100 },
  { below: 300, above: 600, listHeight: 900, side: "above", maxHeight: 360 },
  { below: 120.7, above: 0, listHeight: 250, side: "below", maxHeight: 120 },
  { below: -40, above: -40, listHeight: 250, side: "below", maxHeight: 1 },
])("a list of $listHeight px with $below px below and $above px above", ({ below, above, listHeight, ...expected }) => {
  const fieldTop = 400;
  const fieldBottom = fieldTop + 48;
  const placed = placeSuggestions({
    fieldTop,
    fieldBottom,
    top: fieldTop - above - 8,
    bottom: fieldBottom + below + 8,
    listHeight,
  });
  expect(placed).toEqual(expected);
});
