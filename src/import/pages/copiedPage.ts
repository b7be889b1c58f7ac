import {
  isIngredientSectionHeading,
  isInstructionSectionHeading,
  toLineLookupKey,
} from "../../parsing/text/lineDetectors";
import type { RecipePageRecipe } from "../drafts/recipePage";
import { readPageContent } from "./pageContent";
import { readRecipePage } from "./readRecipePage";

/** Pictures within the markup may make it endless. */
const LONGEST = 3_000_000;
/** Office programs mark lists and headings by their looks: their plain text says more. */
const FROM_OFFICE = /docs-internal-guid|schemas-microsoft-com|<meta[^<>]*\b(?:generator|progid)\b/i;

/** What the markup of a page says that was copied in a browser: the recipe, or at least its name. */
export function readCopiedPage(markup: string): Partial<RecipePageRecipe> | undefined {
  if (markup.length > LONGEST || FROM_OFFICE.test(markup.slice(0, 20_000))) return undefined;
  const { title } = readPageContent(markup);
  const key = toLineLookupKey(title);
  const isName = !isIngredientSectionHeading(key) && !isInstructionSectionHeading(key);
  return { ...readRecipePage(markup), title: isName ? title : "" };
}
