import sharp from "sharp";
import { resolveConnectedMilIngredientIdentity } from "../../src/catalogue/identity/lookup";
import { expandIngredientLine } from "../../src/parsing/compoundLines";
import type { ChatRequest } from "./openRouter";

/** The free models that a recipe is read by, each of a family of its own. */
export const RECIPE_MODELS = ["google/gemma-3", "qwen/qwen3", "meta-llama/llama-4", "x-ai/grok-5"].map((name) => ({
  id: `${name}:free`,
  name,
  architecture: { input_modalities: ["text", "image"], output_modalities: ["text"] },
  pricing: { prompt: "0", completion: "0" },
  supported_parameters: ["response_format"],
}));

/** Reads a recipe from the text that it got, as a model would: what was lost on the way is missing in the answer. */
export function readRecipe({ messages }: ChatRequest): string {
  const [prompt] = messages[0]!.content;
  const text = prompt!.text!.split("(the only text evidence):\n")[1] ?? "";
  const lines = text.split("\n").map((line) => line.trim());
  const between = (from: string, to?: string) =>
    lines.slice(lines.indexOf(from) + 1, to ? lines.indexOf(to) : undefined).filter(Boolean);
  return composeAnswer(lines[0]!, between("Ingredients", "Method"), between("Method"));
}

function composeAnswer(title: string, ingredients: readonly string[], steps: readonly string[]): string {
  return JSON.stringify({
    recognition: {
      recipe_name: title,
      yield_text: null,
      prep_minutes: null,
      cook_minutes: null,
      total_minutes: null,
      servings: 4,
      ingredient_sections: [{ heading: null, lines: ingredients }],
      instruction_groups: [{ heading: null, steps }],
      notes: [],
    },
    mappings: ingredients.map((line, lineIndex) => {
      const [found] = expandIngredientLine(line);
      const ingredientId = resolveConnectedMilIngredientIdentity(found?.name ?? "")?.ingredientId ?? null;
      return { lineIndex, ingredientId, quantity: Number(found?.quantity) || null, unit: found?.unit || null };
    }),
  });
}

const COLOURS = { red: [200, 30, 30], green: [30, 160, 60], blue: [30, 60, 200], white: [240, 240, 240] } as const;
export type PageColour = keyof typeof COLOURS;

/** A photographed page that can be told apart from others. */
export function drawPage(colour: PageColour, width = 900, height = 1200): Promise<Buffer> {
  const [r, g, b] = COLOURS[colour];
  return sharp({ create: { width, height, channels: 3, background: { r, g, b } } })
    .jpeg()
    .toBuffer();
}

/** Reads the pages that it got, one step for each: what was lost or mixed up on the way shows in the answer. */
export async function readPages({ messages }: ChatRequest): Promise<string> {
  const photos = messages[0]!.content.flatMap(({ image_url }) => image_url?.url ?? []);
  return composeAnswer("Rainbow soup", ["3 onions"], await readSteps(photos));
}

/** One step for each page, named by its colour. */
export function readSteps(photos: readonly string[]): Promise<string[]> {
  return Promise.all(
    photos.map(async (photo) => `Follow the ${await nameColour(Buffer.from(photo.split(",")[1]!, "base64"))} page.`),
  );
}

async function nameColour(photo: Buffer): Promise<string> {
  const { channels } = await sharp(photo).stats();
  const distance = (colour: PageColour) =>
    COLOURS[colour].reduce((sum, value, at) => sum + Math.abs(value - channels[at]!.mean), 0);
  return (Object.keys(COLOURS) as PageColour[]).sort((a, b) => distance(a) - distance(b))[0]!;
}
