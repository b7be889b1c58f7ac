/** The first rule that a model's id contains names its family. The order decides: a gemma is no gemini. */
const FAMILIES: readonly (readonly [pattern: RegExp, family: string])[] = [
  [/claude/, "claude"],
  [/deepseek/, "deepseek"],
  [/gemini/, "gemini"],
  [/gemma/, "gemma"],
  [/qwen/, "qwen"],
  [/llama/, "llama"],
  [/mistral|mixtral|pixtral/, "mistral"],
  [/gpt|openai/, "gpt"],
  [/grok|x-ai/, "grok"],
  [/kimi|moonshot/, "kimi"],
  [/phi/, "phi"],
  [/command|cohere/, "cohere"],
  [/nova/, "nova"],
];

/** Models of one family make the same mistakes, so only one of them counts as an independent reader. */
export function classifyModelFamily(modelId: string): string {
  const id = modelId.toLowerCase();
  const known = FAMILIES.find(([pattern]) => pattern.test(id));
  if (known) return known[1];
  return id.split("/", 1)[0]!.replace(/[^a-z0-9-]/g, "") || "unknown";
}
