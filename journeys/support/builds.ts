import { cpSync, mkdtempSync, readdirSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { buildPage } from "../../scripts/page";
import { CHUNK_FOLDER } from "../../src/shell/buildFolder";
import { BUILT } from "./app";

/** The built app in a folder of its own, in which a test may change files. So none stands there compressed as well. */
export function copyBuild(): string {
  const folder = mkdtempSync(join(tmpdir(), "provendi-build-"));
  cpSync(BUILT, folder, { recursive: true, filter: (path) => !path.endsWith(".br") });
  return folder;
}

/** Another build of the same sources. */
export async function makeNextBuild(): Promise<string> {
  const folder = mkdtempSync(join(tmpdir(), "provendi-build-"));
  await buildPage(folder);
  return folder;
}

/** The file of a script, by the name of its module. */
export function findScript(folder: string, name: string): string {
  const chunks = join(folder, CHUNK_FOLDER);
  const file = readdirSync(chunks).find((candidate) => candidate.startsWith(`${name}-`));
  if (!file) throw new Error(`The build has no script named ${name}.`);
  return join(chunks, file);
}
