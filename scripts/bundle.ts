import { build, type Rolldown } from "vite";

/** One script of a module and all it needs. In the page, its exports are the members of this global name. */
export async function bundleScript(entry: string, name?: string): Promise<string> {
  return (await bundleWithWorkers(entry, name)).script;
}

/** The same with the files of the workers that it starts, which have to be served at their paths. */
export async function bundleWithWorkers(entry: string, name = "provendi", define: Record<string, string> = {}) {
  const built = (await build({
    configFile: false,
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"', ...define },
    build: { write: false, target: "es2022", lib: { entry, formats: ["iife"], name } },
  })) as Rolldown.RolldownOutput[];
  const [script, ...others] = built[0]!.output;
  const files = new Map<string, string | Uint8Array>();
  for (const file of others) files.set(`/${file.fileName}`, file.type === "asset" ? file.source : file.code);
  return { script: script.code, files };
}
