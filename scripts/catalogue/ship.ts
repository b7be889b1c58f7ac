import { createHash } from "node:crypto";
import { existsSync, renameSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Plugin, runnerImport } from "vite";

/**
 * Puts the finished tables in place of the sources and of the code that reads them. Parsing one text is several times
 * faster than building thousands of rows, which counts at every start of the app and in every test file. Tests in Node
 * read that text from a file: within the module, its megabytes would be handed to each test file anew.
 */
export function shipCatalogue({ toNode = false } = {}): Plugin {
  return {
    name: "ship-catalogue",
    apply: (_config, { command, mode }) => command === "build" || mode === "test",
    async load(id) {
      if (!id.endsWith("/src/catalogue/data/tables.ts")) return null;
      const { module } = await runnerImport<{ tables: unknown }>(id);
      const text = JSON.stringify(module.tables);
      if (!toNode) return `export const tables = JSON.parse(${JSON.stringify(text)});`;
      const file = JSON.stringify(keepText(text));
      return `import { readFileSync } from "node:fs"; export const tables = JSON.parse(readFileSync(${file}, "utf8"));`;
    },
  };
}

/** Gives the file that holds a text. Whoever finds it finds all of it. */
function keepText(text: string): string {
  const file = join(tmpdir(), `provendi-catalogue-${createHash("sha1").update(text).digest("hex")}.json`);
  if (!existsSync(file)) {
    writeFileSync(`${file}.${process.pid}`, text);
    renameSync(`${file}.${process.pid}`, file);
  }
  return file;
}
