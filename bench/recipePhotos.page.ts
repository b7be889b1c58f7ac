import { parseOpenRouterModel } from "../src/ai/connections/openRouterModel";
import { recognizeRecipe } from "../src/ai/reading/recipeReading";
import { nextTask } from "../src/base/nextTask";
import { withPrivateConnections } from "../src/storage/privateConnections";

/** How many of twenty scans of twelve pages are still held once all have been read. */
export async function measureHeldScans(): Promise<number> {
  const scans: WeakRef<readonly string[]>[] = [];
  for (let round = 0; round < 20; round += 1) {
    const images = createPages(12);
    scans.push(new WeakRef(images));
    await recognizeRecipe({ images }, { mode: "free", models: MODELS }).catch(() => undefined);
  }
  const countHeld = () => scans.filter((scan) => scan.deref() !== undefined).length;
  // What was read last is let go once the browser gets to it.
  for (let wait = 0; wait < 100 && countHeld() > 1; wait += 1) {
    await new Promise((resolve) => setTimeout(resolve, 100));
    (globalThis as unknown as { gc: () => void }).gc();
  }
  return countHeld();
}

/** How long the page stands still at most while a reading of 12 pages starts, as a multiple of one page. */
export async function measureBlocks(): Promise<number> {
  const connection = { id: "openrouter", key: `sk-or-v1-${"0".repeat(40)}`, connectedAt: new Date().toISOString() };
  await withPrivateConnections("readwrite", (store) => store.put(connection));
  globalThis.fetch = async () => new Response("{}", { status: 500 });
  const blocks = { one: [] as number[], twelve: [] as number[] };
  // The first reading also loads what all others use.
  await findLongestBlock(1);
  for (let round = 0; round < 7; round += 1) {
    blocks.one.push(await findLongestBlock(1));
    blocks.twelve.push(await findLongestBlock(12));
  }
  const median = (times: number[]) => times.sort((a, b) => a - b)[3]!;
  return median(blocks.twelve) / median(blocks.one);
}

const createPages = (count: number) =>
  Array.from({ length: count }, (_, at) => `data:image/jpeg;base64,${`A${at}`.padEnd(2_200_000, "b")}`);

async function findLongestBlock(pages: number): Promise<number> {
  const images = createPages(pages);
  let isReading = true;
  let longest = 0;
  const watching = (async () => {
    while (isReading) {
      const begun = performance.now();
      await nextTask();
      longest = Math.max(longest, performance.now() - begun);
    }
  })();
  await recognizeRecipe({ images }, { mode: "free", models: MODELS }).catch(() => undefined);
  isReading = false;
  await watching;
  return longest;
}

const MODELS = ["google/gemma:free", "qwen/qwen:free", "meta/llama:free"].map(
  (id) =>
    parseOpenRouterModel({
      id,
      architecture: { input_modalities: ["text", "image"], output_modalities: ["text"] },
      pricing: { prompt: 0, completion: 0 },
    })!,
);
