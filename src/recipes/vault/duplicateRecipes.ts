import { memoizeByText } from "../../base/memo";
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
  const find = (reason: DuplicateRecipeMatch["reason"], key: (candidate: SavedRecipe) => string) => {
    const wanted = key(recipe);
    const found = wanted && recipes.find((candidate) => candidate.id !== idToSkip && key(candidate) === wanted);
    return found ? { recipe: found, reason } : null;
  };
  const readSource = ({ sourceUrl }: SavedRecipe) => normalizeRecipeSourceUrlForDuplicates(sourceUrl);
  const readVideo = ({ videoUrl }: SavedRecipe) => normalizeRecipeSourceUrlForDuplicates(videoUrl);
  const readTitle = (candidate: SavedRecipe) =>
    readSource(candidate) || readVideo(candidate) ? "" : normalizeRecipeTitleForDuplicates(candidate.title);
  return find("source-url", readSource) ?? find("video-url", readVideo) ?? find("title", readTitle);
}

const TRACKING = /^(?:utm_.*|mc_.*|fbclid|gclid|gbraid|wbraid|ref|ref_src|igshid)$/i;

/** A link without what differs between two copies of it: tracking, fragment, a trailing slash. */
export const normalizeRecipeSourceUrlForDuplicates = memoizeByText((link) => {
  const text = link.trim();
  const url = URL.canParse(text) ? new URL(text) : undefined;
  if (!url) return text.toLowerCase().replace(/\s+/g, "");
  url.hash = "";
  for (const name of [...url.searchParams.keys()]) if (TRACKING.test(name)) url.searchParams.delete(name);
  url.pathname = url.pathname.replace(/(?<!\/)\/+$/, "");
  return url.href;
}, 10_000);

export function normalizeRecipeTitleForDuplicates(title: string): string {
  return collapseSpaces(title)
    .toLowerCase()
    .replace(/(?<![ .!?;:,-])[ .!?;:,-]+$/, "");
}
