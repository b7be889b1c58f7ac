import { parseOpenRouterModel } from "../src/ai/connections/openRouterModel";
import { recognizeReceipt } from "../src/ai/reading/receipts/receiptReading";
import { DEFAULT_CAPTURE_PREFERENCES } from "../src/prices/capturePreferences";
import { withPrivateConnections } from "../src/storage/privateConnections";
import { longestBlock } from "./largePhotos";

/** How long the page stands still at most while three readers get 12 pages. They were redrawn aside, in a worker. */
export async function measureReadingPages(): Promise<number> {
  const connection = { id: "openrouter", key: `sk-or-v1-${"0".repeat(40)}`, connectedAt: new Date().toISOString() };
  await withPrivateConnections("readwrite", (store) => store.put(connection));
  globalThis.fetch = async () => new Response("{}", { status: 500 });
  const image = `data:image/jpeg;base64,${"A".repeat(2_200_000)}`;
  const read = (pages: number) =>
    recognizeReceipt(Array<Blob>(pages).fill(new Blob()), {
      preparePhotos: async (photos) => photos.map(() => image),
      mode: "free",
      models: MODELS,
      capturePreferences: DEFAULT_CAPTURE_PREFERENCES,
    }).catch(() => undefined);
  // The first reading also loads what all others use.
  await read(1);
  return longestBlock(() => read(12));
}

const MODELS = ["google/gemma:free", "qwen/qwen:free", "meta/llama:free"].map(
  (id) =>
    parseOpenRouterModel({
      id,
      name: id,
      context_length: 100_000,
      architecture: { input_modalities: ["text", "image"], output_modalities: ["text"] },
      pricing: { prompt: "0", completion: "0" },
    })!,
);
