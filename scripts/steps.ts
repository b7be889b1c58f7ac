import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

/** One step of the build: it runs again only when one of its inputs has changed or its output is missing. */
export interface BuildStep {
  name: string;
  /** Files and folders, from the repository's root. */
  inputs: string[];
  /** Environment variables that change what is built. */
  variables?: string[];
  /** A file that stands when the step has run. */
  output: string;
  run: () => Promise<void> | void;
}

export const ROOT = join(import.meta.dirname, "..");
/** What the server keeps for its browsers. No build touches it. */
export const DATA_FOLDER = process.env.PROVENDI_DATA || join(ROOT, "data");
const STAMPS = join(ROOT, "dist/steps.json");

function* filesBelow(path: string): Generator<string> {
  if (!existsSync(path)) return;
  if (statSync(path).isFile()) {
    yield path;
    return;
  }
  for (const entry of readdirSync(path).sort()) {
    if (!/\.test\.|^node_modules$/.test(entry)) yield* filesBelow(join(path, entry));
  }
}

/** A text that changes with the files. */
export function fingerprintInputs(inputs: string[]): string {
  const hash = createHash("sha1");
  for (const file of inputs.flatMap((input) => [...filesBelow(join(ROOT, input))])) {
    hash.update(file.slice(ROOT.length)).update(readFileSync(file));
  }
  return hash.digest("hex");
}

function readStamps(): Record<string, string> {
  try {
    return JSON.parse(readFileSync(STAMPS, "utf8")) as Record<string, string>;
  } catch {
    return {};
  }
}

/** Runs the steps in their order, leaving out those that are up to date. A step that ran makes the later ones run. */
export async function runSteps(steps: BuildStep[]): Promise<void> {
  let changed = false;
  for (const step of steps) {
    const settings = step.variables?.map((name) => `${name}=${process.env[name] ?? ""}`) ?? [];
    const fingerprint = [fingerprintInputs([...step.inputs, "package-lock.json"]), ...settings].join(" ");
    if (!changed && readStamps()[step.name] === fingerprint && existsSync(join(ROOT, step.output))) continue;
    const start = Date.now();
    // The first time takes so long that silence would look like a fault.
    console.log(`Building ${step.name}...`);
    await step.run();
    changed = true;
    mkdirSync(dirname(STAMPS), { recursive: true });
    writeFileSync(STAMPS, JSON.stringify({ ...readStamps(), [step.name]: fingerprint }, null, 2));
    console.log(`Built ${step.name} in ${((Date.now() - start) / 1000).toFixed(1)} s`);
  }
}
