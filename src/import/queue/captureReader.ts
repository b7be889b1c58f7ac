import { isPoeReaderEnabled } from "../../ai/accounts/poe/poeReader";
import { readUserAiAccounts } from "../../ai/accounts/userAccounts";
import { readOpenRouterConnection } from "../../ai/connections/connection";
import { readRecipeReaderChoice } from "../../ai/connections/recipeReaderChoice";
import { MOST_ACCOUNT_PAGES } from "./accountReaders";
import { type ChosenRecipeReader, MOST_PAGES } from "./recipeJob";

/** The one reader that the user has chosen for recipe photos, if any. */
export function readChosenRecipeReader(): ChosenRecipeReader | undefined {
  if (isPoeReaderEnabled("recipe")) return { reader: "poe" };
  const choice = readRecipeReaderChoice();
  return choice.reader ? choice : undefined;
}

/** How many pages a recipe may have so that somebody can read it. */
export async function findRecipePageLimit(): Promise<number> {
  if (readChosenRecipeReader()) return MOST_ACCOUNT_PAGES;
  // The engine takes more pages than the accounts do.
  if (await readOpenRouterConnection().catch(() => null)) return MOST_PAGES;
  return (await hasConnectedAccount()) ? MOST_ACCOUNT_PAGES : MOST_PAGES;
}

/** Whether one of the user's own accounts is connected, as far as the app's server can be asked. */
export async function hasConnectedAccount(): Promise<boolean> {
  const status = await readUserAiAccounts().catch(() => undefined);
  return status?.accounts.some(({ connected }) => connected) === true;
}
