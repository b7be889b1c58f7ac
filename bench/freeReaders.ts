import { parseOpenRouterModel } from "../src/ai/connections/openRouterModel";
import { withPrivateConnections } from "../src/storage/privateConnections";

/** Connects an account, and answers all its requests. */
export async function connectToReaders(answer: (body: Blob) => Response | Promise<Response>): Promise<void> {
  const connection = { id: "openrouter", key: `sk-or-v1-${"0".repeat(40)}`, connectedAt: new Date().toISOString() };
  await withPrivateConnections("readwrite", (store) => store.put(connection));
  globalThis.fetch = async (_address, options) => answer(options?.body as Blob);
}

export const FREE_READERS = ["google/gemma:free", "qwen/qwen:free", "meta/llama:free"].map(
  (id) =>
    parseOpenRouterModel({
      id,
      name: id,
      context_length: 100_000,
      architecture: { input_modalities: ["text", "image"], output_modalities: ["text"] },
      pricing: { prompt: "0", completion: "0" },
    })!,
);
