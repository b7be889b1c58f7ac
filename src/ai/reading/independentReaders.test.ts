import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { OpenRouterCompletionRequest } from "../connections/completion";
import { parseOpenRouterModel } from "../connections/openRouterModel";
import { type AutomaticRecognitionOptions, runIndependentReaders, voteIndependentAnswers } from "./independentReaders";

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

const model = (id: string) =>
  parseOpenRouterModel({
    id,
    architecture: { input_modalities: ["text", "image"], output_modalities: ["text"] },
    pricing: { prompt: "0", completion: "0" },
  })!;
const FREE = ["google/gemma:free", "qwen/qwen:free", "meta/llama:free", "x-ai/grok:free", "openai/gpt:free"].map(model);

type Behaviour = string | Error | ((request: OpenRouterCompletionRequest) => Promise<string>);
const hangs: Behaviour = () => new Promise(() => {});
const busy = new Error("Too many requests (status 429, retry after 100s)");

/** Reads with free models that behave as told, each by the family that it is called by. */
function read(behaviours: Record<string, Behaviour>, options: AutomaticRecognitionOptions = {}, agreeFully = false) {
  const asked: string[] = [];
  const said: string[] = [];
  const agree = (a: string, b: string) => a === b;
  const pass = runIndependentReaders(
    { photos: [], text: "soup", prompt: "Read", parse: String, ...(agreeFully ? { agreeFully: agree } : { agree }) },
    {
      mode: "free",
      models: FREE,
      onProgress: ({ message = "" }) => void said.push(message),
      async request(request) {
        const { id, family } = request.model;
        asked.push(family);
        const behaviour = behaviours[family] ?? "soup";
        if (behaviour instanceof Error) throw behaviour;
        const answer = typeof behaviour === "string" ? behaviour : await behaviour(request);
        // "as ID: answer" is another model's answer.
        const [, actualModelId = id, rawResponse = answer] = /^as (\S+): (.*)$/.exec(answer) ?? [];
        return { actualModelId, rawResponse };
      },
      ...options,
    },
  );
  const settled = pass.then(
    (result) => ({ values: result.answers.map(({ value }) => value), attempts: result.attempts, error: undefined }),
    (error: Error) => ({ values: [], attempts: [], error }),
  );
  return { settled, asked, said };
}

test("two of three free readers are enough, and each answer counts for the model that gave it", async () => {
  const one = await read({}).settled;
  expect(one.values).toEqual(["soup", "soup", "soup"]);
  // One model answers all requests, the replacements' as well: that is one vote.
  const strangers = { qwen: "as google/gemma:free: soup", llama: "as google/gemma:free: soup" };
  const { settled, asked } = read({ ...strangers, grok: "as google/gemma:free: soup", gpt: "as openai/gpt: soup" });
  expect((await settled).error?.message).toMatch(/^Not enough independent AI answers.*different model family/);
  expect(asked).toEqual(["gemma", "qwen", "llama", "grok", "gpt"]);
});

test("a reader that hangs is given up after 90 seconds, and a fourth family is asked", async () => {
  const { settled, asked, said } = read({ gemma: hangs, qwen: "stew" });
  await vi.advanceTimersByTimeAsync(89_000);
  expect(asked).toHaveLength(3);
  await vi.advanceTimersByTimeAsync(1000);
  const { values, attempts } = await settled;
  expect(values).toEqual(["stew", "soup", "soup"]);
  expect(attempts[0]).toMatchObject({ status: "failure", error: expect.stringContaining("after 90 seconds") });
  expect(said).toContain("AI is reading the recipe. 3 of 4 attempts finished. Trying another reader…");
});

test("another reader starts after the wait that the service asks for, if there is time for a whole one", async () => {
  const soon = new Error("Too many requests (status 429, retry after 60s)");
  const waited = read({ gemma: soon, qwen: "stew" });
  await vi.advanceTimersByTimeAsync(59_000);
  expect(waited.asked).toHaveLength(3);
  await vi.advanceTimersByTimeAsync(1000);
  expect((await waited.settled).values).toHaveLength(3);
  const late = read({ gemma: busy, qwen: busy });
  expect((await late.settled).error).toMatchObject({ info: { kind: "rate-limit", retryNotBefore: 160_000 } });
  expect(late.asked).toHaveLength(3);
});

test("a model that refuses the request, or may not see it, is replaced by another", async () => {
  const { settled, asked } = read({
    gemma: new Error("The model request failed. Your OpenRouter privacy settings don't allow this model. (status 404)"),
    qwen: new Error("The model request failed. (status 400)"),
  });
  expect((await settled).values).toHaveLength(3);
  expect(asked).toEqual(["gemma", "qwen", "llama", "grok", "gpt"]);
});

test("nobody else is asked once the account itself is refused, or two readers agree", async () => {
  const refused = read({
    gemma: new Error("OpenRouter rejected this device's AI connection. (status 401)"),
    qwen: busy,
  });
  expect((await refused.settled).error).toMatchObject({ info: { kind: "auth" } });
  expect(refused.asked).toHaveLength(3);
  const agreed = read({ gemma: hangs });
  await vi.advanceTimersByTimeAsync(90_000);
  expect((await agreed.settled).values).toEqual(["soup", "soup"]);
  expect(agreed.asked).toHaveLength(3);
});

test("full agreement ends the reader that is still at work", async () => {
  let ended = false;
  const slow = ({ signal }: OpenRouterCompletionRequest) =>
    new Promise<string>(() => signal.addEventListener("abort", () => (ended = true)));
  const { values, attempts } = await read({ gemma: slow }, {}, true).settled;
  expect(values).toEqual(["soup", "soup"]);
  expect(attempts[0]).toEqual({ requestedModelId: "google/gemma:free", actualModelId: "", status: "failure" });
  expect(ended).toBe(true);
});

test("a cancelled reading ends its requests, and says only that it was cancelled", async () => {
  const controller = new AbortController();
  let open = 0;
  const slow = ({ signal }: OpenRouterCompletionRequest) => {
    open += 1;
    return new Promise<string>((_, reject) =>
      signal.addEventListener("abort", () => {
        open -= 1;
        reject(new TypeError("Failed to fetch"));
      }),
    );
  };
  const { settled } = read({ gemma: slow, qwen: slow, llama: slow }, { signal: controller.signal });
  await vi.advanceTimersByTimeAsync(10);
  expect(open).toBe(3);
  controller.abort();
  expect((await settled).error).toMatchObject({ name: "AbortError", message: "AI recognition was cancelled." });
  expect(open).toBe(0);
});

test("without enough families nobody is asked, and nobody is told to reconnect", async () => {
  const few = read({}, { models: FREE.slice(0, 2) });
  expect((await few.settled).error?.message).toMatch(/^Three independent free AI model families are not available/);
  const none = read({}, { mode: "paid" });
  const { error } = await none.settled;
  expect(error?.message).toMatch(/^No compatible paid AI model is available/);
  expect(error).not.toHaveProperty("info");
  expect([...few.asked, ...none.asked]).toEqual([]);
});

test("the first key that enough answers share wins", () => {
  const vote = (keys: string) =>
    voteIndependentAnswers(
      [...keys].map((value) => ({ value, family: value })),
      (value) => value,
      2,
    );
  expect([vote("ABBA"), vote("ABB"), vote("ABC")]).toEqual(["A", "B", undefined]);
});
