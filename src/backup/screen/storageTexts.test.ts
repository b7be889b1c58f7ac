import { expect, test } from "vitest";
import { formatStorageBytes } from "./storageTexts";

test.each([
  [null, "Not reported by this device"],
  [0, "0 bytes"],
  [1023, "1023 bytes"],
  [1024, "1.0 KB"],
  [1024 ** 2, "1.0 MB"],
  [2.5 * 1024 ** 3, "2.5 GB"],
])("%s bytes read as %s", (bytes, text) => {
  expect(formatStorageBytes(bytes)).toBe(text);
});
