import { expect, test } from "vitest";
import type { SavedRecipe } from "../recipeRecords";
import { savedRecipe } from "../testing";
import {
  clearRecipeDisplayImage,
  readBookPhotoOriginalImageUrls,
  resolveRecipeDisplayImage,
  setRecipeDisplayImage,
} from "./displayImage";

const PAGE = "data:image/jpeg;base64,cGFnZQ==";
const OWN = "data:image/jpeg;base64,b3du";
const bookRecipe = (fields: Partial<SavedRecipe>) => savedRecipe({ sourceType: "book-photo", ...fields });

test.each([
  [
    "photos within the recipe",
    { originalRecipeImageUrls: [PAGE, " ", PAGE], originalRecipeImageUrl: OWN },
    [PAGE, OWN],
  ],
  ["only its picture", { thumbnailUrl: ` ${OWN} ` }, [OWN]],
  ["photos kept apart", { thumbnailUrl: OWN, originalRecipeMediaId: "pages" }, []],
  ["another source", { sourceType: "manual", originalRecipeImageUrls: [PAGE] } as const, []],
])("the page photos of a recipe with %s", (_, fields, urls) => {
  expect(readBookPhotoOriginalImageUrls(bookRecipe(fields))).toEqual(urls);
});

test("a recipe shows its own picture, else its page, else nothing once the user has taken it away", () => {
  const recipe = bookRecipe({
    displayImageMediaId: "own",
    originalRecipeMediaId: "pages",
    originalRecipeImageUrl: PAGE,
  });
  const page = { imageFallbackUrl: PAGE, imageFallbackMediaId: "pages" };
  expect(resolveRecipeDisplayImage(recipe)).toEqual({ imageUrl: "", imageMediaId: "own", ...page });

  const cleared = clearRecipeDisplayImage(recipe);
  const nothing = { imageUrl: "", imageMediaId: undefined, imageFallbackUrl: "", imageFallbackMediaId: "" };
  expect(resolveRecipeDisplayImage(cleared)).toEqual(nothing);
  expect(resolveRecipeDisplayImage(setRecipeDisplayImage(cleared, OWN))).toEqual({
    ...nothing,
    imageUrl: OWN,
    ...page,
  });
  expect(() => setRecipeDisplayImage(recipe, "https://example.com/1.jpg")).toThrow(
    "The saved original photo could not be loaded. Close this menu and try again.",
  );
  expect(resolveRecipeDisplayImage(savedRecipe({ originalRecipeImageUrl: PAGE }))).toMatchObject(nothing);
});

test("a page photo on the web is no picture to fall back on, but its record is", () => {
  const recipe = bookRecipe({ originalRecipeImageUrl: "https://example.com/1.jpg", originalRecipeMediaId: "pages" });
  expect(resolveRecipeDisplayImage(recipe)).toMatchObject({ imageFallbackUrl: "", imageFallbackMediaId: "pages" });
});
