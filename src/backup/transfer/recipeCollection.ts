import { areDistinct, isFilledText, isFiniteNumber, isListOf, isRecord, type PlainRecord } from "../../base/guards";
import { parseJsonFile } from "../../base/jsonStream";
import { isSameValue } from "../../base/sameValue";
import { toNameKey } from "../../recipes/books/recipeBookStructure";
import type { RecipeBook, RecipeBookChapter, SavedRecipe } from "../../recipes/recipeRecords";
import { STORAGE_SCHEMA_VERSION } from "../../storage/keys";
import {
  isRecipeDisplayMedia,
  isRecipeSourceMedia,
  type RecipeDisplayMedia,
  type RecipeSourceMedia,
} from "../../storage/media/records/mediaForms";
import { isTransferRecipe, isTransferRecipeBook, isTransferRecipeBookChapter } from "./transferGuards";

export const RECIPE_COLLECTION_FORMAT = "provendi-recipe-collection";

/** Recipes with their books, chapters and pictures, on their way to another kitchen. */
export interface RecipeCollectionTransfer {
  readonly format: typeof RECIPE_COLLECTION_FORMAT;
  readonly transferVersion: 1;
  readonly appSchemaVersion: number;
  readonly exportedByAppVersion: string;
  readonly createdAt: string;
  readonly scope: RecipeCollectionScope;
  readonly data: RecipeCollectionData;
  readonly summary: RecipeCollectionSummary;
}

export type RecipeCollectionScope =
  | { readonly kind: "complete-library" }
  | { readonly kind: "selected-books"; readonly recipeBookIds: readonly string[] };

export interface RecipeCollectionData {
  readonly recipes: readonly SavedRecipe[];
  readonly recipeBooks: readonly RecipeBook[];
  readonly recipeBookChapters: readonly RecipeBookChapter[];
  /** The photographs that recipes were read from, by their ids. */
  readonly sourceMedia: Readonly<Record<string, HeldPictures>>;
  /** The pictures that recipes show. */
  readonly displayMedia: Readonly<Record<string, HeldPictures>>;
}

/** A checked record of pictures. Its text is put aside, since all of them may be more than fits into memory. */
export interface HeldPictures {
  readonly text: Blob;
  readonly count: number;
}

export function holdPictures(media: RecipeSourceMedia | RecipeDisplayMedia): HeldPictures {
  return {
    text: new Blob([JSON.stringify(media)]),
    count: "imageDataUrls" in media ? media.imageDataUrls.length : 1,
  };
}

type RecipeCollectionSummary = Readonly<Record<keyof ReturnType<typeof summarizeRecipeCollection>, number>>;

export function summarizeRecipeCollection(data: RecipeCollectionData) {
  const { recipes, recipeBooks, recipeBookChapters, sourceMedia, displayMedia } = data;
  const countNames = (names: readonly string[]) => new Set(names.map(toNameKey).filter(Boolean)).size;
  const links = recipes.flatMap(({ sourceUrl, videoUrl, linkedRecipeUrls }) => [
    sourceUrl,
    videoUrl,
    ...linkedRecipeUrls,
  ]);
  return {
    recipes: recipes.length,
    recipeBooks: recipeBooks.length,
    chapters: recipeBookChapters.length,
    categories: countNames(recipes.map(({ category }) => category)),
    folders: countNames(recipes.map(({ userFolder }) => userFolder)),
    tags: countNames(recipes.flatMap(({ tags }) => tags)),
    sourceLinks: new Set(links.map((link) => link.trim()).filter(Boolean)).size,
    sourceImageSets: Object.keys(sourceMedia).length,
    sourceImages: Object.values(sourceMedia).reduce((sum, { count }) => sum + count, 0),
    displayImages: Object.keys(displayMedia).length,
  };
}

/** Reads a file, however long it is. Throws the sentence that refuses it. */
export async function validateRecipeCollectionTransfer(file: Blob): Promise<RecipeCollectionTransfer> {
  // What is no sound record of pictures becomes false.
  const record = await parseJsonFile(file, ["data.sourceMedia.*", "data.displayMedia.*"], (media, id, list) => {
    const isHeld =
      list === "sourceMedia"
        ? isRecipeSourceMedia(media) && media.recipeId === id
        : isRecipeDisplayMedia(media) && media.mediaId === id;
    return isHeld && holdPictures(media as RecipeSourceMedia | RecipeDisplayMedia);
  });
  if (record === undefined) throw new Error("This file is not valid JSON.");
  assertRecipeCollection(record);
  return record;
}

const MEMBERS = [
  "format",
  "transferVersion",
  "appSchemaVersion",
  "exportedByAppVersion",
  "createdAt",
  "scope",
  "data",
  "summary",
];

export function assertRecipeCollection(record: unknown): asserts record is RecipeCollectionTransfer {
  if (!isRecord(record) || record.format !== RECIPE_COLLECTION_FORMAT) {
    throw new Error("This is not a Provendi recipe collection file.");
  }
  const { transferVersion, appSchemaVersion, exportedByAppVersion, createdAt, scope, data, summary } = record;
  if (!hasOnly(record, MEMBERS)) throw new Error("The file contains data outside the recipe collection.");
  if (transferVersion !== 1) {
    throw new Error("This recipe collection format is not supported by this version of Provendi.");
  }
  if (!isFiniteNumber(appSchemaVersion) || appSchemaVersion > STORAGE_SCHEMA_VERSION) {
    throw new Error("This recipe collection was created by a newer Provendi data schema.");
  }
  if (!isFilledText(exportedByAppVersion) || !isFilledText(createdAt) || !isScope(scope)) {
    throw new Error("The recipe collection metadata is incomplete.");
  }
  if (!isCollectionData(data)) {
    throw new Error("The recipe collection contains invalid recipe, book, chapter or image data.");
  }
  assertConsistent(data);
  const selected = scope.kind === "selected-books" ? scope.recipeBookIds : [];
  if (!selected.every((id) => data.recipeBooks.some((book) => book.id === id))) {
    throw new Error("A selected recipe book is missing from the file.");
  }
  if (!isSameValue(summary, summarizeRecipeCollection(data))) {
    throw new Error("The recipe collection summary does not match its contents.");
  }
}

const hasOnly = (record: object, names: readonly string[]) => Object.keys(record).every((name) => names.includes(name));

function isScope(value: unknown): value is RecipeCollectionScope {
  if (!isRecord(value)) return false;
  if (value.kind === "complete-library") return hasOnly(value, ["kind"]);
  const { kind, recipeBookIds } = value;
  return (
    kind === "selected-books" &&
    hasOnly(value, ["kind", "recipeBookIds"]) &&
    isListOf(recipeBookIds, isFilledText) &&
    recipeBookIds.length > 0
  );
}

function isCollectionData(value: unknown): value is RecipeCollectionData {
  if (!isRecord(value)) return false;
  const { recipes, recipeBooks, recipeBookChapters, sourceMedia, displayMedia, ...others } = value;
  return (
    Object.keys(others).length === 0 &&
    isLibraryList(recipes, 100_000, isTransferRecipe) &&
    isLibraryList(recipeBooks, 10_000, isTransferRecipeBook) &&
    isLibraryList(recipeBookChapters, 50_000, isTransferRecipeBookChapter) &&
    [sourceMedia, displayMedia].every((media) => isRecord(media) && Object.values(media).every(Boolean))
  );
}

function isLibraryList<Row extends { readonly id: string }>(
  value: unknown,
  most: number,
  isRow: (row: unknown) => row is Row,
): value is Row[] {
  return isListOf(value, isRow) && value.length <= most && areDistinct(value.map(({ id }) => id));
}

function assertConsistent(data: RecipeCollectionData): void {
  const { recipes, recipeBooks, recipeBookChapters, sourceMedia, displayMedia } = data;
  const books = new Set(recipeBooks.map(({ id }) => id));
  const chapters = new Map(recipeBookChapters.map((chapter) => [chapter.id, chapter]));
  assertDistinct(
    recipeBooks.map(({ name }) => toNameKey(name)),
    "The file contains duplicate recipe-book names.",
  );
  if (!recipeBookChapters.every(({ recipeBookId }) => books.has(recipeBookId))) {
    throw new Error("A recipe-book chapter refers to a book that is not in the file.");
  }
  assertDistinct(
    recipeBookChapters.map(({ recipeBookId, name }) => `${recipeBookId}\n${toNameKey(name)}`),
    "The file contains duplicate chapter names in one recipe book.",
  );
  for (const { title, recipeBookPlacements = [], recipeBookIds = [] } of recipes) {
    if (recipeBookPlacements.length === 0) throw new Error(`Recipe ${title} has no recipe-book placement.`);
    const placed = recipeBookPlacements.map(({ bookId }) => bookId);
    assertDistinct(placed, `Recipe ${title} repeats a recipe-book placement.`);
    const listed = new Set(recipeBookIds);
    if (listed.size !== placed.length || !placed.every((id) => listed.has(id))) {
      throw new Error(`Recipe ${title} has inconsistent recipe-book membership.`);
    }
    for (const { bookId, chapterId } of recipeBookPlacements) {
      if (!books.has(bookId)) throw new Error(`Recipe ${title} refers to a book that is not in the file.`);
      if (chapterId !== undefined && chapters.get(chapterId)?.recipeBookId !== bookId) {
        throw new Error(`Recipe ${title} has an invalid chapter placement.`);
      }
    }
  }
  const { sources, displays } = listPictures(recipes);
  const isIn = (media: object) => (id: string) => Object.hasOwn(media, id);
  if (!sources.every(isIn(sourceMedia))) throw new Error("The file is missing protected original recipe images.");
  if (!displays.every(isIn(displayMedia))) throw new Error("The file is missing replacement recipe images.");
  if (Object.keys(sourceMedia).length > sources.length) {
    throw new Error("The file contains an unreferenced original recipe image record.");
  }
  if (Object.keys(displayMedia).length > displays.length) {
    throw new Error("The file contains an unreferenced replacement recipe image record.");
  }
}

function assertDistinct(keys: readonly string[], refusal: string): void {
  if (!areDistinct(keys)) throw new Error(refusal);
}

/** The ids of all photo sets and pictures that recipes name, each once. */
export function listPictures(recipes: readonly SavedRecipe[]) {
  const list = (name: "originalRecipeMediaId" | "displayImageMediaId") => [
    ...new Set(recipes.map((recipe) => recipe[name]).filter(isFilledText)),
  ];
  return { sources: list("originalRecipeMediaId"), displays: list("displayImageMediaId") };
}

/** The whole file. It is put together from parts, as it may be longer than any text can be. */
export function serializeRecipeCollectionTransfer(transfer: RecipeCollectionTransfer): Blob {
  const { data, summary, ...head } = transfer;
  const { sourceMedia, displayMedia, ...lists } = data;
  const open = (value: PlainRecord) => JSON.stringify(value).slice(0, -1);
  const parts: BlobPart[] = [`${open(head)},"data":${open(lists)}`];
  for (const [name, media] of Object.entries({ sourceMedia, displayMedia })) {
    parts.push(`,"${name}":{`);
    Object.entries(media).forEach(([id, { text }], index) => {
      parts.push(`${index > 0 ? "," : ""}${JSON.stringify(id)}:`, text);
    });
    parts.push("}");
  }
  parts.push(`},"summary":${JSON.stringify(summary)}}`);
  return new Blob(parts, { type: "application/json;charset=utf-8" });
}
