import { nextTask } from "./nextTask";

/** Eight photos may be 25 million characters. Between two pieces, the page can answer its user. */
const PIECE = 200_000;

/** A long text as it stands between the quotes of a JSON text, without ever holding up the page. */
export async function writeLongJsonText(text: string): Promise<Blob> {
  const parts: Blob[] = [];
  for (const piece of cutLongText(text)) {
    parts.push(new Blob([JSON.stringify(piece).slice(1, -1)]));
    await nextTask();
  }
  return new Blob(parts);
}

export function cutLongText(text: string): string[] {
  const pieces = Math.ceil(text.length / PIECE);
  return Array.from({ length: pieces }, (_, index) => text.slice(index * PIECE, (index + 1) * PIECE));
}
