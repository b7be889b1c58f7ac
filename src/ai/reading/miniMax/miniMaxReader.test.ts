import { expect, test, vi } from "vitest";
import { createDeferred } from "../../../testing/deferred";
import {
  checkMiniMaxRecipeCredential,
  type MiniMaxReaderDependencies,
  readRecipePhotosWithMiniMax,
} from "./miniMaxReader";

const MODEL = "minimax/minimax-m3.1-flash:free";
const ID = `openrouter:${"0a".repeat(32)}`;
const KEY = `sk-or-v1-${"k".repeat(20)}`;
const JPEG = `data:image/jpeg;base64,${btoa("\xff\xd8\xff\xe0photo")}`;
const CONSENT = {
  ownAccount: true,
  sendTheseRecipePhotos: true,
  standardMiniMaxDataPolicy: true,
  connectionId: ID,
} as const;
const ENDPOINT = {
  tag: "minimax",
  model_id: MODEL,
  status: 0,
  provider_name: "Minimax",
  pricing: { prompt: "0", completion: "0.000", discount: 0 },
};
const MODEL_DATA = {
  id: MODEL,
  architecture: { input_modalities: ["text", "image"], output_modalities: ["text"] },
  endpoints: [ENDPOINT, { ...ENDPOINT, tag: "elsewhere", pricing: { prompt: "1" } }],
};
const MESSAGE = { role: "assistant", content: " Leek soup\n2 leeks \n", refusal: null };
const CHAT = {
  model: MODEL,
  provider: "Minimax",
  usage: { cost: 0 },
  choices: [{ finish_reason: "stop", message: MESSAGE }],
};

type Place = "key" | "endpoints" | "chat";
const PLACES: Readonly<Record<string, Place>> = {
  "https://openrouter.ai/api/v1/key": "key",
  [`https://openrouter.ai/api/v1/models/${MODEL}/endpoints`]: "endpoints",
  "https://openrouter.ai/api/v1/chat/completions": "chat",
};

/** OpenRouter as it should be, but for what a test changes. A response of its own may have any form. */
function openReader(changes: Partial<Record<Place, object>> = {}) {
  const asked: string[] = [];
  const sent: string[] = [];
  const answers = { key: { data: { usage: 0 } }, endpoints: { data: MODEL_DATA }, chat: CHAT, ...changes };
  const dependencies: Partial<MiniMaxReaderDependencies> = {
    httpClient: async (address, { headers, body }) => {
      const place = PLACES[address]!;
      asked.push("Authorization" in headers! ? `${place} with key` : place);
      if (body) sent.push(await (body as Blob).text());
      const given = answers[place];
      const response = given instanceof Response ? given : Response.json(given);
      if (!response.url) Object.defineProperty(response, "url", { value: address });
      return response;
    },
    readCredential: async () => ({ key: KEY, connectionId: ID }),
    prepareImage: async (photo) => photo,
    requestId: () => "reading-1",
  };
  return { asked, sent, dependencies };
}

test("photos leave once the key and the free model are certain, and the key is checked again afterwards", async () => {
  const { asked, sent, dependencies } = openReader();
  const told: string[] = [];
  const reading = readRecipePhotosWithMiniMax([JPEG, JPEG], {
    consent: CONSENT,
    dependencies,
    onProgress: (message) => told.push(message),
  });
  expect(await reading).toEqual({
    text: MESSAGE.content,
    provider: "openrouter",
    accountId: "openrouter-recipe",
    modelId: MODEL,
    requestId: "reading-1",
  });
  expect(asked).toEqual(["key with key", "endpoints", "chat with key", "key with key"]);
  expect(told).toHaveLength(2);
  const request = JSON.parse(sent[0]!);
  expect(request).toMatchObject({
    model: MODEL,
    provider: { only: ["minimax"], allow_fallbacks: false, max_price: { prompt: 0, image: 0 } },
  });
  expect(request.messages[0].content.slice(1)).toEqual(
    [JPEG, JPEG].map((url) => ({ type: "image_url", image_url: { url, detail: "high" } })),
  );
});

const withEndpoint = (change: object) => ({
  endpoints: { data: { ...MODEL_DATA, endpoints: [{ ...ENDPOINT, ...change }] } },
});
const priced = (price: object) => withEndpoint({ pricing: { ...ENDPOINT.pricing, ...price } });
const status = (code: number) => new Response("{}", { status: code });

test.each<[string, Partial<Record<Place, object>>, string]>([
  ["a key that manages others", { key: { data: { usage: 0, is_provisioning_key: true } } }, "authentication"],
  ["a key that has expired", { key: { data: { usage: 0, expires_at: "2020-01-01" } } }, "authentication"],
  ["an allowance of null", { key: { data: { usage: 0, free_model_daily_requests: null } } }, "free-account"],
  ["a refused key", { key: status(401) }, "authentication"],
  ["a busy service", { endpoints: status(429) }, "limit"],
  ["a model that reads no images", { endpoints: { data: { ...MODEL_DATA, architecture: {} } } }, "model"],
  ["two offers", { endpoints: { data: { ...MODEL_DATA, endpoints: [ENDPOINT, ENDPOINT] } } }, "provider"],
  ["an offer that is down", withEndpoint({ status: -2 }), "provider"],
  ["a price", priced({ image: "0.0001" }), "price"],
  ["a price that is no text", priced({ prompt: 0 }), "price"],
  ["a new kind of price", priced({ video: "0" }), "price"],
  [
    "a redirect",
    { endpoints: Object.defineProperty(status(200), "url", { value: "https://else.where/" }) },
    "endpoint",
  ],
])("no photo leaves with %s", async (_name, changes, code) => {
  const { sent, dependencies } = openReader(changes);
  const prepareImage = vi.fn();
  const reading = readRecipePhotosWithMiniMax([JPEG], {
    consent: CONSENT,
    dependencies: { ...dependencies, prepareImage },
  });
  await expect(reading).rejects.toMatchObject({ name: "MiniMaxRecipeError", code });
  expect([sent, prepareImage.mock.calls]).toEqual([[], []]);
});

const LIMIT = 262_144;
const whole = JSON.stringify(CHAT);

test.each<[string, object, string | null]>([
  ["costs anything", { ...CHAT, usage: { cost: 0.0001 } }, "cost"],
  ["says nothing of its cost", { ...CHAT, usage: undefined }, "cost"],
  ["comes from another model", { ...CHAT, model: "minimax/other" }, "model"],
  ["was cut off", { ...CHAT, choices: [{ finish_reason: "length", message: MESSAGE }] }, "incomplete"],
  [
    "calls a tool",
    { ...CHAT, choices: [{ finish_reason: "stop", message: { ...MESSAGE, tool_calls: [] } }] },
    "incomplete",
  ],
  ["has an error in it", { ...CHAT, error: { code: 500 } }, "response"],
  ["is one byte too long", new Response(whole.padEnd(LIMIT + 1)), "response"],
  ["is just short enough", new Response(whole.padEnd(LIMIT)), null],
  ["isn't UTF-8", new Response(new Uint8Array([0x22, 0xff, 0x22])), "response"],
])("an answer that %s", async (_name, chat, code) => {
  const { asked, dependencies } = openReader({ chat });
  const reading = readRecipePhotosWithMiniMax([JPEG], { consent: CONSENT, dependencies });
  if (code) await expect(reading).rejects.toMatchObject({ code });
  else await reading;
  expect(asked.filter((place) => place.startsWith("chat"))).toHaveLength(1);
});

test.each<[string, readonly string[], object, string]>([
  ["no photo", [], {}, "image"],
  ["nine photos", Array(9).fill(JPEG), {}, "image"],
  ["a GIF", ["data:image/gif;base64,R0lG"], {}, "image"],
  ["a photo that is too long", [JPEG.padEnd(3_900_001, "A")], {}, "image"],
  ["half a consent", [JPEG], { standardMiniMaxDataPolicy: false }, "permission"],
  ["a consent for another connection", [JPEG], { connectionId: `openrouter:${"0b".repeat(32)}` }, "connection-changed"],
])("%s asks nobody", async (_name, photos, change, code) => {
  const { asked, dependencies } = openReader();
  const reading = readRecipePhotosWithMiniMax(photos, { consent: { ...CONSENT, ...change }, dependencies });
  await expect(reading).rejects.toMatchObject({ code });
  expect(asked).toEqual([]);
});

test.each([
  `${JPEG.slice(0, -1)}!`,
  JPEG.slice(0, -1),
  "data:image/jpeg;base64,/9j/",
  "data:image/jpeg;base64,/9j/AB==",
])("what is no whole JPEG after its preparation stays here: %s", async (prepared) => {
  const { sent, dependencies } = openReader();
  const prepareImage = async () => prepared;
  const reading = readRecipePhotosWithMiniMax([JPEG], {
    consent: CONSENT,
    dependencies: { ...dependencies, prepareImage },
  });
  await expect(reading).rejects.toMatchObject({ code: "image" });
  expect(sent).toEqual([]);
});

test("a reading ends at once when it is cancelled or its time is over, whatever it waits for", async () => {
  const { sent, dependencies } = openReader();
  const never = createDeferred<string>();
  const controller = new AbortController();
  const start = (timeoutMs: number, signal?: AbortSignal) =>
    readRecipePhotosWithMiniMax([JPEG], {
      consent: CONSENT,
      signal,
      dependencies: { ...dependencies, timeoutMs, prepareImage: () => never.promise },
    });
  await expect(start(1)).rejects.toMatchObject({ name: "AbortError" });
  const reading = start(Number.NaN, controller.signal);
  controller.abort();
  await expect(reading).rejects.toThrow("Your photos are kept.");
  never.resolve(JPEG);
  expect(sent).toEqual([]);
});

test("a connection is checked without a photo", async () => {
  const { asked, dependencies } = openReader();
  await checkMiniMaxRecipeCredential(KEY, { dependencies });
  expect(asked).toEqual(["key with key", "endpoints"]);
  await expect(checkMiniMaxRecipeCredential("sk-or-v1-short", { dependencies })).rejects.toThrow("Connect again.");
});
