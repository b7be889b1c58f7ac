import { isFilledText, isListOf, isOneOf, isRecord, isText, membersOf, type PlainRecord } from "../../base/guards";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { RecipePageRecipe } from "./recipePage";

/** A recipe that was read from elsewhere and waits for its review. Nothing of it is among the recipes yet. */
export type RecipeImportDraft = SavedRecipe;

const IMPORT_SOURCES = ["website", "youtube", "document", "book-photo"] as const;
type ImportSource = (typeof IMPORT_SOURCES)[number];

/** What an import starts from. */
export interface RecipeSourceRequest {
  readonly sourceType: ImportSource;
  readonly sourceUrl?: string;
  readonly pageUrl?: string;
  readonly videoUrl?: string;
  /** A title that the caller knows already. */
  readonly title?: string;
  readonly recipeText?: string;
  readonly structuredRecipeText?: string;
  /** The user has edited the structured text: it is what counts. */
  readonly structuredRecipeTextUserEdited?: boolean;
  readonly documentName?: string;
  readonly imageDataUrls?: readonly string[];
  readonly imageDataUrl?: string;
  /** The recipe of a web page that was saved as a file, read already. */
  readonly page?: RecipePageRecipe;
}

const TEXTS = [
  "sourceUrl",
  "pageUrl",
  "videoUrl",
  "title",
  "recipeText",
  "structuredRecipeText",
  "documentName",
] as const satisfies readonly (keyof RecipeSourceRequest)[];

/** A request as it came from outside; whatever has another form than it should counts as absent. */
export function readRecipeSourceRequest(value: unknown): RecipeSourceRequest {
  const members: PlainRecord = isRecord(value) ? value : {};
  const { sourceType, imageDataUrls, imageDataUrl } = members;
  if (!isOneOf(sourceType, IMPORT_SOURCES)) throw new Error("Choose a recipe page, video, document, or recipe photo.");
  const images = [...(Array.isArray(imageDataUrls) ? imageDataUrls : []), imageDataUrl].filter(Boolean);
  if (!isListOf(images, isText)) throw new Error(WRONG_PHOTOS);
  return {
    sourceType,
    ...Object.fromEntries(TEXTS.filter((name) => isFilledText(members[name])).map((name) => [name, members[name]])),
    structuredRecipeTextUserEdited: members.structuredRecipeTextUserEdited === true,
    imageDataUrls: images,
    ...(isReadPage(members.page) && { page: members.page }),
  };
}

/** The review completes what else a recipe has. */
function isReadPage(value: unknown): value is RecipePageRecipe {
  const { ok, ingredients, instructions } = membersOf(value);
  return ok === true && isListOf(ingredients, isNamed) && isListOf(instructions, isText);
}

const isNamed = (row: unknown): row is PlainRecord => isText(membersOf(row).name) && isText(membersOf(row).unit);

export const WRONG_PHOTOS = "Use JPEG, PNG, or WebP recipe photos.";

/**
 * Whether the draft is a written recipe already: a web page, or a video whose description or linked page gave the
 * recipe.
 */
export function isDirectWrittenRecipeDraft({
  sourceType,
  importMode,
}: Pick<RecipeImportDraft, "sourceType" | "importMode">): boolean {
  if (importMode === "videoOnly") return false;
  return sourceType === "website" || (sourceType === "youtube" && importMode !== "manual");
}

/** Where drafts are asked for, read and deleted. */
export const IMPORT_ROUTE = "/api/import/recipe-source";
export const DRAFT_GONE = "This temporary recipe import was removed or belongs to earlier device data.";
