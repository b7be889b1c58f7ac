import { type Plugin, runnerImport } from "vite";

/**
 * Puts the finished tables in place of the sources and of the code that reads them. Parsing one text is several times
 * faster than building thousands of rows, which counts at every start of the app and in every test file.
 */
export function shipCatalogue(): Plugin {
  return {
    name: "ship-catalogue",
    apply: (_config, { command, mode }) => command === "build" || mode === "test",
    async load(id) {
      if (!id.endsWith("/src/catalogue/data/tables.ts")) return null;
      const { module } = await runnerImport<{ tables: unknown }>(id);
      return `export const tables = JSON.parse(${JSON.stringify(JSON.stringify(module.tables))});`;
    },
  };
}
