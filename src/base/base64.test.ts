import { expect, test } from "vitest";
import { base64FromBytes, bytesFromBase64 } from "./base64";

test("bytes of every length and value come back from their text", () => {
  const all = Uint8Array.from({ length: 515 }, (_, at) => at * 7);
  for (const length of [0, 1, 2, 3, 4, 515]) {
    const bytes = all.subarray(0, length);
    expect(base64FromBytes(bytes)).toBe(Buffer.from(bytes).toString("base64"));
    expect(bytesFromBase64(base64FromBytes(bytes))).toEqual(new Uint8Array(bytes));
  }
  expect(bytesFromBase64("?")).toBeNull();
});
