/*
 * Recolours a tiny apple of six pixels and checks the three promises of recolour: the main hue
 * takes the new colour, darker parts stay darker than the rest, and other hues and clear pixels
 * are left as they were. The main colour of the result is measured with findMainColour, so that
 * function is tested along the way.
 */
import { expect, test } from "vitest";
import { findMainColour, formatColour, recolour } from "./colours";

/**
 * Hue 0, which is step 0 of the colour wheel. Its weight is (220 - 40) / 255, about 0.71, so three
 * such pixels weigh 2.12 against 0.51 each for SHADE and LEAF. That makes red the main colour.
 */
const RED = [220, 40, 40, 255];
const SHADE = [150, 20, 60, 255];
/**
 * Its hue is about 106 degrees, which is step 7. The walk from step 0 stops at the empty step 1,
 * so green never becomes part of the main colour.
 */
const LEAF = [90, 190, 60, 255];
/**
 * With opacity 0 it is skipped both when the hues are weighed and when pixels are turned.
 */
const CLEAR = [0, 0, 0, 0];
/**
 * Four bytes a pixel. The tests below count on this order: 0 to 2 are red, 3 is the shade, 4 the
 * leaf and 5 the clear one.
 */
const apple = Uint8Array.from([...RED, ...RED, ...RED, ...SHADE, ...LEAF, ...CLEAR]);

test("an apple turns yellow, its shade stays darker and its leaf green", () => {
  const turned = recolour(apple, "#f0d040");
  const pixel = (index: number) => [...turned.subarray(index * 4, index * 4 + 4)];
  // Opacity is added too, but it is 255 in both pixels compared below, so only their red, green
  // and blue decide.
  const sum = (index: number) => pixel(index).reduce((total, part) => total + part);
  // A pixel of exactly the main colour becomes the target itself, but for rounding: its hue is 0
  // degrees away, its saturation factor is 1 and the power maps its lightness onto the target's.
  // The three reds thus end near #f0d040. The pattern fixes only the leading digit of each part
  // and leaves room for small changes in the formula.
  expect(formatColour(findMainColour(turned))).toMatch(/^#[ef][\da-f][c-d][\da-f][34]/);
  expect(sum(3)).toBeLessThan(sum(0));
  // Compares all four bytes exactly, as these pixels must be copied and not converted to HSL and
  // back, which could round them.
  expect([pixel(4), pixel(5)]).toEqual([LEAF, CLEAR]);
});
