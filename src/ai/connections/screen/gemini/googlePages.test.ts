/*
 * Checks the window placement at several sizes and the key forms at their length limits.
 */
import { expect, test } from "vitest";
import { isGoogleKeyCode } from "./googleKeyCode";
import { placeGoogleWindow } from "./googlePages";

// For 1280, the panel takes 40 percent, 512, which leaves 1280 − 512 − 64 = 704.
test.each([
  [1280, 800, 512, "width=704,height=760"],
  [1000, 700, undefined, "width=900,height=660"],
  [2560, 1400, 600, "width=1040,height=840"],
  [390, 300, undefined, "width=358,height=280"],
])("in a window of %i by %i, Google's stands beside the guide", (innerWidth, innerHeight, panelWidth, size) => {
  // The 80 units of browser bars put top at 20 + 80 + 16 = 116.
  const area = { innerWidth, innerHeight, outerHeight: innerHeight + 80, screenX: 100, screenY: 20 };
  const placed = placeGoogleWindow(area);
  expect(placed.panelWidth).toBe(panelWidth);
  expect(placed.features).toContain(`${size},left=116,top=116,`);
});

test.each([
  [`AIza${"x".repeat(35)}`, true],
  [` AIza${"x".repeat(35)} `, true],
  [`AIza${"x".repeat(34)}`, false],
  [`AIza${"x".repeat(36)}`, false],
  [`AQ.${"x".repeat(17)}`, true],
  [`AQ.${"x".repeat(16)}`, false],
  [`AQ.${"x".repeat(4094)}`, false],
  ["milk, eggs", false],
])("%s", (text, isCode) => {
  expect(isGoogleKeyCode(text)).toBe(isCode);
});
