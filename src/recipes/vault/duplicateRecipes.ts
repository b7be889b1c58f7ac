import { memoizeByObject } from "../../base/memo";
import { collapseSpaces } from "../../base/text";
import type { SavedRecipe } from "../recipeRecords";

export interface DuplicateRecipeMatch {
  readonly recipe: SavedRecipe;
  readonly reason: "source-url" | "video-url" | "title";
}

/** The stored recipe that this one repeats: of the same link, or of the same title where neither has a link. */
export function findDuplicateSavedRecipe(
  recipe: SavedRecipe,
  recipes: readonly SavedRecipe[],
  idToSkip = recipe.id,
): DuplicateRecipeMatch | null {
  return createDuplicateSearch(recipes.filter(({ id }) => id !== idToSkip))(recipe);
}

/** The same for many recipes: what they are compared with is sorted once. The first of several counts. */
export function createDuplicateSearch(
  recipes: readonly SavedRecipe[],
): (recipe: SavedRecipe) => DuplicateRecipeMatch | null {
  const indexes = REASONS.map((reason) => {
    const known = new Map<string, SavedRecipe>();
    for (const recipe of recipes) {
      const key = readKeys(recipe)[reason];
      if (key && !known.has(key)) known.set(key, recipe);
    }
    return [reason, known] as const;
  });
  return (recipe) => {
    const keys = readKeys(recipe);
    for (const [reason, known] of indexes) {
      const found = keys[reason] && known.get(keys[reason]);
      if (found) return { recipe: found, reason };
    }
    return null;
  };
}

/** The surest first. */
const REASONS = ["source-url", "video-url", "title"] as const;

/** What a recipe is compared by: its title only where it has no link. */
const readKeys = memoizeByObject(({ sourceUrl, videoUrl, title }: SavedRecipe) => {
  const source = normalizeRecipeSourceUrlForDuplicates(sourceUrl);
  const video = normalizeRecipeSourceUrlForDuplicates(videoUrl);
  return {
    "source-url": source,
    "video-url": video,
    title: source || video ? "" : normalizeRecipeTitleForDuplicates(title),
  };
});

const TRACKING = /^(?:utm_.*|mc_.*|fbclid|gclid|gbraid|wbraid|ref|ref_src|igshid)$/i;

/** A link without what differs between two copies of it: tracking, fragment, a trailing slash. */
export function normalizeRecipeSourceUrlForDuplicates(link: string): string {
  const text = link.trim();
  if (text === "") return "";
  const url = URL.canParse(text) ? new URL(text) : undefined;
  if (!url) return text.toLowerCase().replace(/\s+/g, "");
  if (text.includes("#")) url.hash = "";
  if (text.includes("?")) {
    const query = new URLSearchParams(url.search);
    for (const name of [...query.keys()]) if (TRACKING.test(name)) query.delete(name);
    // Written anew in any case: else it says "%20" or "+" depending on whether anything was taken from it.
    url.search = query.toString();
  }
  if (url.pathname.endsWith("/")) url.pathname = url.pathname.replace(/(?<!\/)\/+$/, "");
  return url.href;
}

export function normalizeRecipeTitleForDuplicates(title: string): string {
  return collapseSpaces(title)
    .toLowerCase()
    .replace(/(?<![ .!?;:,-])[ .!?;:,-]+$/, "");
}
