import { spawn } from "node:child_process";
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { ensureChromium } from "./chromium";
import { ROOT } from "./steps";

interface Outcome {
  passed: number;
  failed: number;
}

const RESULTS = join(ROOT, "dist/tests");
const BIN = join(ROOT, "node_modules/.bin");

function run(command: string, args: string[]): Promise<{ code: number; output: string }> {
  return new Promise((resolve) => {
    const child = spawn(join(BIN, command), args, {
      cwd: ROOT,
      shell: process.platform === "win32",
      stdio: ["ignore", "pipe", "pipe"],
    });
    let output = "";
    for (const stream of [child.stdout, child.stderr]) {
      stream.on("data", (chunk: Buffer) => {
        output += chunk.toString();
      });
    }
    child.on("close", (code) => resolve({ code: code ?? 1, output }));
  });
}

/** A check that holds or doesn't: it counts as one. */
async function check(name: string, command: string, args: string[]): Promise<Outcome> {
  const start = Date.now();
  const { code, output } = await run(command, args);
  report(name, start, code === 0, output);
  return code === 0 ? { passed: 1, failed: 0 } : { passed: 0, failed: 1 };
}

async function tests(project: string): Promise<Outcome> {
  const start = Date.now();
  const file = join(RESULTS, `${project.replace("*", "")}.json`);
  const args = [
    "run",
    "--project",
    project,
    "--reporter=default",
    "--reporter=json",
    "--reporter=./scripts/standstill.ts",
    `--outputFile=${file}`,
    "--maxWorkers=4",
  ];
  const { code, output } = await run("vitest", args);
  let outcome = { passed: 0, failed: 0 };
  try {
    const result = JSON.parse(readFileSync(file, "utf8")) as { numPassedTests: number; numFailedTests: number };
    outcome = { passed: result.numPassedTests, failed: result.numFailedTests };
  } catch {
    // No result file: the run itself failed, which counts below.
  }
  // A file that could not be loaded, or an error outside every test, fails the run without a failed test.
  if (code !== 0 && outcome.failed === 0) outcome.failed = 1;
  report(`${project} tests (${outcome.passed})`, start, code === 0, output);
  return outcome;
}

function report(name: string, start: number, ok: boolean, output: string): void {
  if (!ok) console.log(output);
  console.log(`${ok ? "ok    " : "FAILED"} ${name}, ${((Date.now() - start) / 1000).toFixed(1)} s`);
}

ensureChromium();
rmSync(RESULTS, { recursive: true, force: true });
mkdirSync(RESULTS, { recursive: true });

// Each of the later ones keeps many browsers busy: together they would only wait for each other.
const outcomes = await Promise.all([
  check("types", "tsc", ["--noEmit"]),
  check("lint", "biome", ["check", "--diagnostic-level=error", "."]),
  check("build", "tsx", ["scripts/build.ts"]),
  tests("unit*"),
]);
outcomes.push(await tests("browser"));
outcomes.push(await tests("journeys"));
const total = (count: keyof Outcome) => outcomes.reduce((sum, outcome) => sum + outcome[count], 0);
console.log(`\n${total("passed")} passed, ${total("failed")} failed`);
process.exitCode = total("failed") === 0 ? 0 : 1;
