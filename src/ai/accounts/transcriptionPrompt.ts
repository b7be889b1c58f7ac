/** What an account is asked with photos of a recipe. It comes back as the plain text that is printed there. */
export const RECIPE_TRANSCRIPTION_PROMPT = [
  "Please lift only the printed recipe text from these photographs.",
  "Keep the original title, servings or yield, preparation/cooking/total times, ingredients, method and recipe notes, in printed order. Use ordinary text or Markdown with Ingredients and Method headings.",
  "Preserve every printed amount, unit, range and preparation detail. If an amount, serving count or other fact is absent or unreadable, leave it absent or mark it unreadable. Do not invent, calculate missing values, improve the recipe or look it up. Do not add ingredient catalogue matches or special JSON.",
].join("\n");
