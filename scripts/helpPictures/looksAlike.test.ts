/*
 * Checks looksAlike on small drawn screens, each compared with the same pale one.
 */
import sharp from "sharp";
import { expect, test } from "vitest";
import { looksAlike } from "./looksAlike";

/** A pale screen with a small square on it. */
const draw = (background: string, square: string, width = 100) => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="100">
    <rect width="${width}" height="100" fill="${background}" /><rect x="10" y="10" width="4" height="4" fill="${square}" /></svg>`;
  return sharp(Buffer.from(svg)).png().toBuffer();
};

// The lighter edge differs by 4 in the green of 16 pixels. The letter differs by 170, above the
// limit of 40, and the other shade by 3 nearly everywhere, above the average of 0.25.
test.each([
  ["an edge that is drawn a little lighter", "#eeeeee", "#ccd0cc", 100, true],
  ["a letter more", "#eeeeee", "#222222", 100, false],
  ["another shade all over", "#ebebeb", "#cccccc", 100, false],
  ["another size", "#eeeeee", "#cccccc", 50, false],
])("%s", async (_, background, square, width, isAlike) => {
  expect(await looksAlike(await draw("#eeeeee", "#cccccc"), await draw(background, square, width))).toBe(isAlike);
});
