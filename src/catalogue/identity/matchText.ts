import { memoizeByText } from "../../base/memo";
import { repairImportedText } from "../../base/textRepair";

/** More texts than all recipes and pantries of a large household hold. */
export const REMEMBERED_TEXTS = 20_000;

/** The form in which ingredient texts are compared: lower-case words without accents and marks. */
export const normalizeIngredientMatchText = memoizeByText(
  (text) =>
    repairImportedText(text)
      .toLowerCase()
      .replace(/['`]/g, "")
      .normalize("NFD")
      .replace(/[\u0300-\u036f]/g, "")
      // Names in other alphabets are compared too.
      .replace(/[^\p{L}\p{Nd}&/ -]/gu, " ")
      .replace(/\bor\b/g, " or ")
      .replace(/ +/g, " ")
      .trim(),
  REMEMBERED_TEXTS,
);
