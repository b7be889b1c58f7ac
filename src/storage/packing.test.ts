import fc from "fast-check";
import { expect, test } from "vitest";
import { packText, unpackText } from "./packing";

/** Texts long enough for several blocks, with every kind of character in them. */
const piece = fc.string({ unit: "binary", minLength: 1, maxLength: 40 });
const longText = fc
  .tuple(piece, fc.nat(400_000))
  .map(([text, length]) => text.repeat(Math.ceil(length / text.length)).slice(0, length));

test("any text comes back as it was, also after edits that keep most of its blocks", () => {
  fc.assert(
    fc.property(longText, fc.array(fc.tuple(fc.nat(), fc.nat(200_000), piece), { maxLength: 6 }), (first, edits) => {
      let packed = packText(first);
      for (const [at, removed, added] of edits) {
        if (!packed) return;
        expect(unpackText(packed.stored)).toEqual(packed);
        const { text } = packed;
        const start = at % (text.length + 1);
        const next = text.slice(0, start) + added + text.slice(start + removed);
        packed = packText(next, packed);
        if (packed) expect(packed.text).toBe(next);
      }
      if (packed) expect(unpackText(packed.stored)).toEqual(packed);
    }),
    { numRuns: 60 },
  );
});
