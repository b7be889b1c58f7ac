import { createHash, randomBytes } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

const LENGTH = 32;

/** What seals the browsers' accounts: the operator's setting, or a file that only the server's own user can read. */
export function readAccountSecret(file: string, setting: string | undefined): Buffer {
  if (setting) return createHash("sha256").update(setting).digest();
  const kept = existsSync(file) ? readFileSync(file) : undefined;
  if (kept?.length === LENGTH) return kept;
  const made = randomBytes(LENGTH);
  mkdirSync(dirname(file), { recursive: true });
  // Renamed into its place, so that a sudden end never leaves a part of it.
  writeFileSync(`${file}.new`, made, { mode: 0o600 });
  renameSync(`${file}.new`, file);
  return made;
}
