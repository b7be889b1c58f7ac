import { isRecord } from "../../base/guards";
import { CHUNK_FOLDER } from "../buildFolder";

/** How browsers, and our offline worker, speak of a script that can't be had. */
const STALE_FILE_TEXTS = [
  "ChunkLoadError",
  "Loading chunk",
  "Failed to fetch dynamically imported module",
  "Importing a module script failed",
  "Failed to load module script",
  "Provendi offline asset unavailable",
  CHUNK_FOLDER.slice(1, -1),
].map((text) => text.toLowerCase());

export function isStaleFileMessage(message: string): boolean {
  const text = message.toLowerCase();
  return STALE_FILE_TEXTS.some((known) => text.includes(known));
}

/** The message of an error, or of whatever was thrown or rejected in its place. */
export function messageFor(value: unknown): string {
  if (typeof value === "string") return value;
  if (!isRecord(value)) return "";
  if (typeof value.message === "string") return value.message;
  return "reason" in value ? messageFor(value.reason) : "";
}
