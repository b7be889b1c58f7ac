import { deflateSync, inflateSync } from "fflate";
import { type PausingWork, workAtOnce, workInTurns } from "../base/nextTask";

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
const LONGEST_BLOCK = 48_000;
const SHORTEST_BLOCK = 12_000;
/** Earlier releases packed up to 96,000 characters in a block, and a character takes three bytes at most. */
const LONGEST_BLOCK_BYTES = 3 * 96_001;
/** A fifth quicker than the usual way, and one per cent longer. */
const QUICK = { level: 4 } as const;
/** A block is looked for by so many characters, which is quick however regular the text is. */
const SEARCHED = 200;

export function isPacked(stored: string): boolean {
  return stored.startsWith(MARK);
}

/**
 * Packs a text, taking over the blocks of an earlier packing whose text still stands in it. Null when the text holds
 * half a surrogate pair, which no encoding carries: it has to be stored as it is.
 */
export function packText(text: string, earlier?: PackedText): PackedText | null {
  const stored = [MARK];
  const blocks: Block[] = [];
  let at = 0;
  const packUpTo = (end: number): boolean => {
    for (const part of cutEvenly(text.slice(at, end))) {
      if (/\p{Surrogate}/u.test(part)) return false;
      const packed = packBytes(deflateSync(new TextEncoder().encode(part), QUICK)) + BLOCK_END;
      stored.push(packed);
      blocks.push({ textLength: part.length, storedLength: packed.length });
    }
    return true;
  };
  for (const { start, packed, block } of earlier ? findKeptBlocks(text, earlier) : []) {
    if (!packUpTo(start)) return null;
    stored.push(packed);
    blocks.push(block);
    at = start + block.textLength;
  }
  return packUpTo(text.length) ? { text, stored: stored.join(""), blocks } : null;
}

/** The text of a packed one, or null when it is damaged. */
export const unpackText = (stored: string): PackedText | null => workAtOnce(unpackBlocks(stored));

/** The same, a few blocks at a time. */
export const unpackInTurns = (stored: string): Promise<PackedText | null> => workInTurns(unpackBlocks(stored));

function* unpackBlocks(stored: string): PausingWork<PackedText | null> {
  const decoder = new TextDecoder("utf-8", { fatal: true, ignoreBOM: true });
  // Without room for what comes out, the inflater copies its own buffer again and again.
  const room = new Uint8Array(LONGEST_BLOCK_BYTES);
  const parts: string[] = [];
  const blocks: Block[] = [];
  let at = MARK.length;
  while (at < stored.length) {
    const end = stored.indexOf(BLOCK_END, at);
    if (end < 0) return null;
    try {
      const part = decoder.decode(inflate(unpackBytes(stored, at, end), room));
      parts.push(part);
      blocks.push({ textLength: part.length, storedLength: end + 1 - at });
    } catch {
      return null;
    }
    at = end + 1;
    yield;
  }
  return { text: parts.join(""), stored, blocks };
}

/** Only what another release packed in longer blocks needs more room. */
function inflate(packed: Uint8Array, room: Uint8Array): Uint8Array {
  const bytes = inflateSync(packed, { out: room });
  return bytes.length < room.length ? bytes : inflateSync(packed);
}

interface KeptBlock {
  /** Where its text stands in the new one. */
  readonly start: number;
  readonly packed: string;
  readonly block: Block;
}

/** The blocks whose text stands in the new one, in their order, each where the ones before it end or later. */
function findKeptBlocks(text: string, earlier: PackedText): KeptBlock[] {
  const kept: KeptBlock[] = [];
  let at = 0;
  let textAt = 0;
  let storedAt = MARK.length;
  for (const block of earlier.blocks) {
    const blockText = earlier.text.slice(textAt, textAt + block.textLength);
    const start = text.indexOf(blockText.slice(0, SEARCHED), at);
    // Where its beginning stands but the rest doesn't follow, the block has changed.
    if (start >= 0 && text.slice(start, start + block.textLength) === blockText) {
      kept.push({ start, packed: earlier.stored.slice(storedAt, storedAt + block.storedLength), block });
      at = start + block.textLength;
    }
    textAt += block.textLength;
    storedAt += block.storedLength;
  }
  return joinShortRests(kept, text.length);
}

/** Gives up the neighbour of each short rest, to be packed with it: many small edits would leave many small blocks. */
function joinShortRests(kept: KeptBlock[], textLength: number): KeptBlock[] {
  let next = 0;
  while (next <= kept.length && kept.length > 0) {
    const before = kept[next - 1];
    const rest = (kept[next]?.start ?? textLength) - (before ? before.start + before.block.textLength : 0);
    if (rest === 0 || rest >= SHORTEST_BLOCK) {
      next += 1;
    } else {
      next = Math.max(next - 1, 0);
      kept.splice(next, 1);
    }
  }
  return kept;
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
