/** The models that read recipe photos, best first. */
export const GEMINI_RECIPE_MODELS = ["gemini-3.5-flash-lite", "gemini-3.1-flash-lite", "gemini-flash-latest"] as const;
