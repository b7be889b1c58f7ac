import { existsSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { expect, test } from "vitest";

const here = import.meta.dirname;

test("the first page loads none of the tables", () => {
  const tables = join(here, "catalogueTables.ts");
  expect(findImportChain(join(here, "../shell/page/client.tsx"), tables)).toBeUndefined();
  expect(findImportChain(join(here, "identity/lookup.ts"), tables)).toBeDefined();
});

/** The modules by which one file loads another at once. Lazy and type imports load nothing. */
function findImportChain(from: string, wanted: string): string[] | undefined {
  const chains = [[from]];
  const seen = new Set([from]);
  for (const chain of chains) {
    const file = chain.at(-1)!;
    if (file === wanted) return chain;
    for (const [, path = ""] of readFileSync(file, "utf8").matchAll(STATIC_IMPORT)) {
      const module = [".ts", ".tsx"].map((ending) => join(dirname(file), path + ending)).find(existsSync);
      if (!module || seen.has(module)) continue;
      seen.add(module);
      chains.push([...chain, module]);
    }
  }
  return undefined;
}

const STATIC_IMPORT = /^(?:import|export)\s(?!type\s)(?:[^"';]*\sfrom\s)?"(\.[^"]+)"/gm;
