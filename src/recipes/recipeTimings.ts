import type { RecipeTiming } from "../parsing/parsedRecords";
import { extractRecipeTimingFromText, toWholeMinutes } from "../parsing/recipeTimes";

const FIELDS = ["prepMinutes", "cookMinutes", "totalMinutes"] as const;

/** The stored times, completed from the recipe's text; nothing when neither gives a time. */
export function normalizeRecipeTiming(timing: RecipeTiming | undefined, text = ""): RecipeTiming | undefined {
  const stated = extractRecipeTimingFromText(text);
  const merged = FIELDS.map((field) => [field, toWholeMinutes(Number(timing?.[field])) ?? stated[field]] as const);
  const known = merged.filter(([, minutes]) => minutes !== undefined);
  return known.length > 0 ? Object.fromEntries(known) : undefined;
}

/** "1 hr 30 min", "45 min", or nothing for no time. */
export function formatDurationMinutes(minutes: number | undefined): string | undefined {
  const whole = toWholeMinutes(Number(minutes));
  if (whole === undefined) return undefined;
  const hours = Math.floor(whole / 60);
  const rest = whole % 60;
  return [hours > 0 && `${hours} hr`, rest > 0 && `${rest} min`].filter(Boolean).join(" ");
}

/** The one time a recipe card has room for: cooking, else total, else preparation. */
export function formatRecipeCookingTimeLabel(recipe: { readonly timing?: RecipeTiming }): string | undefined {
  const { cookMinutes, totalMinutes, prepMinutes } = recipe.timing ?? {};
  for (const [word, minutes] of [
    ["Cook", cookMinutes],
    ["Total", totalMinutes],
    ["Prep", prepMinutes],
  ] as const) {
    const time = formatDurationMinutes(minutes);
    if (time) return `${word} ${time}`;
  }
  return undefined;
}
