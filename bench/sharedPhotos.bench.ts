import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { compareInBrowser, PLAIN_LIST_UNIT, runInBrowser } from "./browser";
import type { Measurement } from "./measure";

type Joining = Awaited<ReturnType<typeof import("./sharedPhotos.page").measureJoining>>;

const PAGE = "./sharedPhotos.page.ts";

let joined: Promise<unknown[]> | undefined;
async function join2000(): Promise<Joining> {
  joined ??= runInBrowser(PAGE, ["measureJoining"]);
  return (await joined)[0] as Joining;
}

/** The most memory that a server has needed which holds so many photos, in a process of its own. */
function measureServer(photos: number): number {
  const folder = mkdtempSync(join(tmpdir(), "provendi-bench-"));
  const script = fileURLToPath(new URL("./heldPhotos.ts", import.meta.url));
  try {
    return Number(execFileSync(process.execPath, ["--import", "tsx", script, folder, String(photos)]));
  } finally {
    rmSync(folder, { recursive: true });
  }
}

export const measurements: Measurement[] = [
  {
    name: "a phone joins a household of 2,000 pictured recipes and packages",
    unit: "writes of the recipe list",
    atMost: 50,
    run: async () => (await join2000()).writes,
  },
  {
    name: "photos at once on their way to it",
    unit: "requests",
    atMost: 4,
    run: async () => (await join2000()).mostOnTheirWay,
  },
  {
    name: "the longest task while they arrive",
    unit: PLAIN_LIST_UNIT,
    atMost: 2,
    run: () => compareInBrowser(PAGE, "measureJoining", "longestTask"),
  },
  {
    name: "a new name for a recipe with 12 photographed pages",
    unit: "characters sent",
    atMost: 50_000,
    run: async () => (await join2000()).sentForNewName,
  },
  {
    name: "the memory of a server that holds 2,000 photos",
    unit: "× with 20",
    atMost: 1.5,
    run: () => measureServer(2000) / measureServer(20),
  },
];
