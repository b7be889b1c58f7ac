import { deflateSync, inflateSync } from "fflate";

/**
 * Long texts for a store that counts characters: deflated, with 15 bits to each stored character. A text is packed
 * in blocks, so that saving a list with one changed row packs one block again and keeps the others.
 */
export interface PackedText {
  readonly text: string;
  readonly stored: string;
  readonly blocks: readonly Block[];
}

/** How many characters of the text a block covers, and how many it takes in the store. */
interface Block {
  readonly textLength: number;
  readonly storedLength: number;
}

/** No JSON text begins like this. */
const MARK = "provendi-packed|";
const BLOCK_END = "|";
/** Packed characters lie from U+0100 to U+80FF: clear of the block end and of halves of surrogate pairs. */
const FIRST_CODE = 0x100;
const LONGEST_BLOCK = 96_000;
const SHORTEST_BLOCK = 24_000;

export function isPacked(stored: string): boolean {
  return stored.startsWith(MARK);
}

/**
 * Packs a text, taking over the blocks of its unchanged start and end from an earlier packing. Null when the text
 * holds half a surrogate pair, which no encoding carries: it has to be stored as it is.
 */
export function packText(text: string, earlier?: PackedText): PackedText | null {
  const { first, last } = earlier ? findKeptBlocks(text, earlier) : { first: [], last: [] };
  let start = sum(first, "textLength");
  let end = text.length - sum(last, "textLength");
  // A short rest joins its neighbour, or many small edits would leave many small blocks.
  while (end - start > 0 && end - start < SHORTEST_BLOCK && first.length + last.length > 0) {
    if (first.length > 0) start -= first.pop()!.textLength;
    else end += last.shift()!.textLength;
  }
  const fresh: { block: Block; packed: string }[] = [];
  for (const part of cutEvenly(text.slice(start, end))) {
    if (/\p{Surrogate}/u.test(part)) return null;
    const packed = packBytes(deflateSync(new TextEncoder().encode(part))) + BLOCK_END;
    fresh.push({ block: { textLength: part.length, storedLength: packed.length }, packed });
  }
  const keptStart = earlier?.stored.slice(0, MARK.length + sum(first, "storedLength")) ?? MARK;
  const keptEnd = earlier?.stored.slice(earlier.stored.length - sum(last, "storedLength")) ?? "";
  return {
    text,
    stored: [keptStart, ...fresh.map(({ packed }) => packed), keptEnd].join(""),
    blocks: [...first, ...fresh.map(({ block }) => block), ...last],
  };
}

/** The text of a packed one, or null when it is damaged. */
export function unpackText(stored: string): PackedText | null {
  const decoder = new TextDecoder("utf-8", { fatal: true, ignoreBOM: true });
  const parts: string[] = [];
  const blocks: Block[] = [];
  let at = MARK.length;
  try {
    while (at < stored.length) {
      const end = stored.indexOf(BLOCK_END, at);
      if (end < 0) return null;
      const part = decoder.decode(inflateSync(unpackBytes(stored, at, end)));
      parts.push(part);
      blocks.push({ textLength: part.length, storedLength: end + 1 - at });
      at = end + 1;
    }
  } catch {
    return null;
  }
  return { text: parts.join(""), stored, blocks };
}

/** The blocks whose text still stands at the start and at the end of the new text, without overlap. */
function findKeptBlocks(text: string, earlier: PackedText): { first: Block[]; last: Block[] } {
  const first: Block[] = [];
  let start = 0;
  for (const block of earlier.blocks) {
    const end = start + block.textLength;
    if (end > text.length || text.slice(start, end) !== earlier.text.slice(start, end)) break;
    first.push(block);
    start = end;
  }
  const last: Block[] = [];
  let fromEnd = 0;
  for (const block of earlier.blocks.slice(first.length).reverse()) {
    const next = fromEnd + block.textLength;
    if (next > text.length - start || sliceFromEnd(text, next, fromEnd) !== sliceFromEnd(earlier.text, next, fromEnd)) {
      break;
    }
    last.unshift(block);
    fromEnd = next;
  }
  return { first, last };
}

function sliceFromEnd(text: string, from: number, to: number): string {
  return text.slice(text.length - from, text.length - to);
}

/** Parts of about equal length, none of them cut within a surrogate pair. */
function cutEvenly(text: string): string[] {
  const count = Math.ceil(text.length / LONGEST_BLOCK);
  const parts: string[] = [];
  let start = 0;
  for (let part = 1; part <= count; part += 1) {
    let end = Math.round((text.length * part) / count);
    if (isHighSurrogate(text.charCodeAt(end - 1)) && end < text.length) end += 1;
    parts.push(text.slice(start, end));
    start = end;
  }
  return parts;
}

function isHighSurrogate(code: number): boolean {
  return code >= 0xd800 && code < 0xdc00;
}

function packBytes(bytes: Uint8Array): string {
  const codes = new Uint16Array(Math.ceil((bytes.length * 8) / 15));
  let at = 0;
  let held = 0;
  let bits = 0;
  for (const byte of bytes) {
    held = (held << 8) | byte;
    bits += 8;
    if (bits >= 15) {
      bits -= 15;
      codes[at++] = FIRST_CODE + ((held >>> bits) & 0x7fff);
      held &= (1 << bits) - 1;
    }
  }
  if (bits > 0) codes[at] = FIRST_CODE + ((held << (15 - bits)) & 0x7fff);
  return new TextDecoder("utf-16le").decode(codes);
}

/** May end in one byte too many, which the inflater leaves alone. */
function unpackBytes(stored: string, start: number, end: number): Uint8Array {
  const bytes = new Uint8Array(Math.floor(((end - start) * 15) / 8));
  let at = 0;
  let held = 0;
  let bits = 0;
  for (let index = start; index < end; index += 1) {
    held = (held << 15) | (stored.charCodeAt(index) - FIRST_CODE);
    bits += 15;
    while (bits >= 8) {
      bits -= 8;
      bytes[at++] = held >>> bits;
    }
    held &= (1 << bits) - 1;
  }
  return bytes;
}

function sum(blocks: readonly Block[], length: keyof Block): number {
  return blocks.reduce((total, block) => total + block[length], 0);
}
