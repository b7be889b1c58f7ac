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

export function composeAnswer(title: string, ingredients: readonly string[], steps: readonly string[]): string {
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
