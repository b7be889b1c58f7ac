import { createRequire } from "node:module";
import { dirname, join } from "node:path";

const FOLDER = dirname(createRequire(import.meta.url).resolve("@lobehub/fluent-emoji-3d/package.json"));

/** The file of an emoji in the picture package, where files are named by the signs that make up an emoji. */
export function findEmojiFile(emoji: string): string {
  const signs = [...emoji].map((sign) => sign.codePointAt(0)?.toString(16));
  return join(FOLDER, `assets/${signs.join("-")}.webp`);
}
