import { type RecipeReaderSettings, readRecipeReaderChoice } from "../../ai/connections/recipeReaderChoice";
import { type PhotoAccount, readChosenPhotoAccount } from "../photoAccounts";
import { MOST_SLIP_PAGES } from "./createSlip";

type DriveSettings = Extract<RecipeReaderSettings, { readonly reader: "google-drive" }>;

/** Such readers return plain text, and take no more pages at once. */
export const MOST_TEXT_PAGES = 8;

/** The reader of the user's own that reads till slips on this device, if one was chosen. */
export function findSlipTextReader(): { readonly reader: PhotoAccount } | DriveSettings | undefined {
  const account = readChosenPhotoAccount("receipt");
  if (account) return { reader: account };
  const choice = readRecipeReaderChoice();
  return choice.reader === "google-drive" ? choice : undefined;
}

export const findSlipPageLimit = (): number => (findSlipTextReader() ? MOST_TEXT_PAGES : MOST_SLIP_PAGES);
