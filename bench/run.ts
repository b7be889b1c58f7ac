/*
 * Runs the benches of this folder one after the other, prints each figure beside its bound and
 * ends with exit code 1 if any was missed. Words given on the command line narrow the choice to
 * files whose names contain at least one of them.
 */
import { readdirSync } from "node:fs";
import { pathToFileURL } from "node:url";
import { ensureChromium } from "../scripts/chromium";
import type { Measurement } from "./measure";

// Usage: npm run bench [-- words of file names]
const wanted = process.argv.slice(2);
const folder = new URL("./", import.meta.url);
const files = readdirSync(folder)
  .filter((name) => name.endsWith(".bench.ts") && (wanted.length === 0 || wanted.some((word) => name.includes(word))))
  .sort();

/** What fails, or waits for something that never comes, misses its bound. The others are measured all the same. */
const LONGEST_MS = 5 * 60_000;

async function measure(run: Measurement["run"]): Promise<number> {
  // Unref keeps this timer from holding the process open. Losing the race doesn't stop the run
  // itself, which may go on in the background.
  const isOver = new Promise<number>((resolve) => setTimeout(resolve, LONGEST_MS, Number.NaN).unref());
  try {
    return await Promise.race([run(), isOver]);
  } catch (error) {
    console.error(error);
    return Number.NaN;
  }
}

ensureChromium();
let missed = 0;
for (const file of files) {
  console.log(`\n${file.replace(".bench.ts", "")}`);
  const { measurements } = (await import(pathToFileURL(`${folder.pathname}${file}`).href)) as {
    measurements: Measurement[];
  };
  for (const { name, unit, atMost, atLeast, run } of measurements) {
    const value = await measure(run);
    // NaN is neither below nor above anything, so a run that failed or took too long misses
    // whichever bound it has.
    const kept = (atMost === undefined || value <= atMost) && (atLeast === undefined || value >= atLeast);
    const bound = atMost !== undefined ? `at most ${atMost}` : atLeast !== undefined ? `at least ${atLeast}` : "";
    if (!kept) missed += 1;
    // Three digits count: 1234.5 is printed as 1,230.
    console.log(
      `  ${kept ? "ok  " : "MISS"} ${name}: ${Number(value.toPrecision(3)).toLocaleString("en-GB")} ${unit}${bound ? ` (${bound})` : ""}`,
    );
  }
}
console.log(missed === 0 ? "\nEvery bound is kept." : `\n${missed} out of bounds.`);
// A browser may still wait.
process.exit(missed === 0 ? 0 : 1);
