/*
 * Builds the page in dist/next and renames that folder to dist/client once everything in it is
 * done. The work is a single step: check the catalogue, build the page, compress its files, draw
 * the pictures, swap the folders. An error before the swap leaves the former build in place. Other
 * scripts can call build(), and running this one directly does the same.
 */
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { brotliCompressSync, constants } from "node:zlib";
import { FOOD_SOURCES } from "../src/catalogue/data/foodSources";
import { checkCatalogue, formatProblems } from "./catalogue/checks";
import { buildPage } from "./page";
import { type BuildStep, ROOT, runSteps } from "./steps";

const CLIENT = join(ROOT, "dist/client");
const NEXT = join(ROOT, "dist/next");
const FORMER = join(ROOT, "dist/former");
const PACKED_FILES = /\.(html|js|css|json|svg|webmanifest|txt|wasm)$/;

/** Text and programs are compressed once here, so that the server only picks the file. */
function compressFiles(folder: string): void {
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile() || !PACKED_FILES.test(entry.name)) continue;
    const file = join(entry.parentPath, entry.name);
    const content = readFileSync(file);
    // The length is in bytes. Smaller files get no .br beside them, so whoever serves the folder
    // must be ready to find only the plain file.
    if (content.length < 1000) continue;
    const params = { [constants.BROTLI_PARAM_QUALITY]: 9, [constants.BROTLI_PARAM_SIZE_HINT]: content.length };
    writeFileSync(`${file}.br`, brotliCompressSync(content, { params }));
  }
}

function requireCatalogueInOrder(): void {
  const problems = checkCatalogue(FOOD_SOURCES);
  if (problems.length > 0) throw new Error(`The catalogue is not in order:\n${formatProblems(problems)}`);
}

const STEPS: BuildStep[] = [
  {
    name: "the page and its pictures",
    inputs: [
      "src",
      "framework",
      "public",
      "scripts/build.ts",
      "scripts/page.ts",
      "scripts/bundle.ts",
      "scripts/catalogue",
      "scripts/pictures",
      "vite.config.ts",
      "package.json",
    ],
    variables: [
      "PROVENDI_PUBLIC_ORIGIN",
      "VITE_CLIPWELL_URL",
      "VITE_HOUSEHOLD_SERVICE_URL",
      "VITE_OPENROUTER_URL",
      "VITE_SUPERMARKET_VAT_NUMBER",
      "VITE_SUPPORT_EMAIL_ADDRESS",
    ],
    output: "dist/client/framework/index.html",
    async run() {
      requireCatalogueInOrder();
      await buildPage(NEXT);
      // Compression comes before the pictures, so whatever drawPictures writes is not packed here.
      compressFiles(NEXT);
      const { drawPictures } = await import("./pictures/drawPictures");
      await drawPictures(NEXT);
      putInPlace();
    },
  },
];

/** A running server serves the folder: it finds the former build there, or this one, and never half of one. */
function putInPlace(): void {
  // A run that broke off may have left this folder behind, and a folder can't be renamed onto one
  // that has files in it.
  rmSync(FORMER, { recursive: true, force: true });
  // On the first build there is nothing to set aside.
  if (existsSync(CLIENT)) renameSync(CLIENT, FORMER);
  renameSync(NEXT, CLIENT);
  rmSync(FORMER, { recursive: true, force: true });
}

/** Builds what is stale. */
export function build(): Promise<void> {
  return runSteps(STEPS);
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href) await build();
