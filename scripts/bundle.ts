import { build, type Rolldown } from "vite";

/** One script of a module and all it needs. In the page, its exports are the members of this global name. */
export async function bundleForPage(entry: string, name: string): Promise<string> {
  const built = (await build({
    configFile: false,
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"' },
    build: { write: false, lib: { entry, formats: ["iife"], name } },
  })) as Rolldown.RolldownOutput[];
  return built[0]!.output[0].code;
}
