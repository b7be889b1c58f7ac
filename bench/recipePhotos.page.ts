import { parseOpenRouterModel } from "../src/ai/connections/openRouterModel";
import { recognizeRecipe } from "../src/ai/reading/recipeReading";
import { nextTask } from "../src/base/nextTask";
import { withPrivateConnections } from "../src/storage/privateConnections";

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

async function findLongestBlock(pages: number): Promise<number> {
  const images = Array.from({ length: pages }, (_, at) => `data:image/jpeg;base64,${`A${at}`.padEnd(2_200_000, "b")}`);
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
