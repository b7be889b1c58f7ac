import { makeRecipeImportDraft } from "../../src/import/drafts/buildDraft";
import { readRecipePage } from "../../src/import/pages/readRecipePage";
import { readVideoPage } from "../import/readVideoPage";
import { findRecipeTiming } from "../recipes/findRecipeTiming";

/** Whatever reads a text that comes from elsewhere. One may be made so that it takes hours. */
export const TEXT_READERS = { readRecipePage, readVideoPage, findRecipeTiming, makeRecipeImportDraft };
export type TextReaders = typeof TEXT_READERS;
