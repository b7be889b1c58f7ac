/*
 * Checks that a packed text unpacks to itself and that repacking an edited text takes over earlier
 * blocks. Each packing is handed to the next call as `earlier`, so a wrongly kept block would
 * carry on into later rounds. The round trip itself is checked inside `pack`, while the second
 * test compares the stored blocks before and after each change.
 */
import fc from "fast-check";
import { expect, test } from "vitest";
import { type PackedText, packText, unpackText } from "./packing";

/** Texts long enough for several blocks, with characters of every width. */
const longText = fc
  .tuple(fc.string({ unit: "binary", minLength: 1, maxLength: 40 }), fc.nat(400_000))
  .map(([piece, length]) => piece.repeat(Math.ceil(length / piece.length)));
const edit = fc.record({ at: fc.nat(), removed: fc.nat(200_000), added: longText });

test("any text comes back as it was, also after edits that keep some of its blocks", () => {
  fc.assert(
    fc.property(longText, fc.array(edit, { maxLength: 5 }), (first, edits) => {
      let packed = pack(first);
      for (const { at, removed, added } of edits) {
        const { text } = packed;
        // The remainder runs from 0 to the text's length, so an edit may also append. A cut within
        // a surrogate pair would leave half of one, and `packText` gives null for that.
        const start = betweenCharacters(text, at % (text.length + 1));
        packed = pack(text.slice(0, start) + added + text.slice(betweenCharacters(text, start + removed)), packed);
      }
    }),
    { numRuns: 15 },
  );
});

test("changes pack their own blocks again and keep all others, however many changes there are", () => {
  // With its comma a row takes 151 characters, about 3,020,000 in all, which `cutEvenly` makes
  // into 63 blocks of at most 48,000.
  const rows = Array.from({ length: 20_000 }, (_, id) => `{"id":${id},"quantity":${(id * 7919) % 1000}}`.padEnd(150));
  let packed = pack(rows.join(","));
  const blocks = packed.blocks.length;
  for (let change = 0; change < 25; change += 1) {
    // At the start and at the end too, so that everything between them moves.
    for (const at of [0, (change * 6151) % rows.length, rows.length]) {
      // Removes none, one or two rows and adds one, so the list grows, keeps its length or
      // shrinks.
      rows.splice(at, change % 3, `{"id":"new","quantity":${change}}`);
    }
    const before = new Set(packed.stored.split("|"));
    packed = packText(rows.join(","), packed)!;
    const fresh = packed.stored.split("|").filter((block) => !before.has(block));
    // Three places change in each round, which leaves room for two new blocks at each.
    expect(fresh.length).toBeLessThanOrEqual(6);
  }
  expect(packed.blocks.length).toBeLessThanOrEqual(blocks * 2);
  expect(unpackText(packed.stored)?.text).toBe(rows.join(","));
});

/** This place, or the next one where it stands within a surrogate pair. */
function betweenCharacters(text: string, at: number): number {
  return /^[\uDC00-\uDFFF]/.test(text.charAt(at)) ? at + 1 : at;
}

function pack(text: string, earlier?: PackedText): PackedText {
  const packed = packText(text, earlier);
  expect(packed?.text).toBe(text);
  // Compares the block lengths too, since the next packing finds its kept blocks by them.
  expect(unpackText(packed!.stored)).toEqual(packed);
  return packed!;
}
