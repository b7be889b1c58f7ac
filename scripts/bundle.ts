import { build, type Rolldown } from "vite";

/** One script of a module and all it needs. In the page, its exports are the members of this global name. */
export async function bundleScript(entry: string, name = "provendi"): Promise<string> {
  const built = (await build({
    configFile: false,
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"' },
    build: { write: false, target: "es2022", lib: { entry, formats: ["iife"], name } },
  })) as Rolldown.RolldownOutput[];
  return built[0]!.output[0].code;
}
