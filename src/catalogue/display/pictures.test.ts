/*
 * Pins down how an ingredient's name becomes a picture's file name, in which order addresses are
 * offered, and whether the catalogue or the household decides the picture. The expected lists are
 * compared by position, so the order of candidates is as much a part of the contract as their
 * content. Only strings are compared: no picture is loaded, and the files named need not exist.
 */
import { expect, test } from "vitest";
import {
  buildIngredientImageCandidates,
  buildIngredientThumbnailCandidates,
  getIngredientImageUrls,
  ingredientImageSlug,
  mergeCustomIngredientImageUrls,
} from "./pictures";

/**
 * The folders and the extension are spelled out here instead of being imported, so a change of
 * either in `pictures` fails these tests.
 */
const full = (slug: string) => `/ingredient-images-mobile/${slug}.jpg`;
const small = (slug: string) => `/ingredient-thumbnails-small/${slug}.jpg`;
/**
 * A data address carries the picture in itself, so no file name can be derived from it. The tests
 * compare it only as text.
 */
const PHOTO = "data:image/jpeg;base64,AAAA";

// Accents are dropped, "&" becomes "and", and every other run of foreign characters becomes one
// hyphen, with none left at the ends. "ß" has no base letter to fall back on as "è" has, so it
// splits the word into "wei-wurst". A name without any usable letter gives an empty slug, which
// callers must expect; `%j` prints it in quotes, so that it shows in the test's title.
test.each([
  ["Crème Fraîche", "creme-fraiche"],
  ["Salt & Pepper", "salt-and-pepper"],
  ["  (Ajwain) Bishop's Weed! ", "ajwain-bishop-s-weed"],
  ["Weißwurst", "wei-wurst"],
  ["豆腐", ""],
])("the picture of %s is named %j", (name, slug) => {
  expect(ingredientImageSlug(name)).toBe(slug);
});

// The whole name comes first, then the name without its closing bracket, then its first word:
// "Beef Tongue (Pickled)" gives three slugs, but "Ajwain (Bishop's Weed)" only two, since the last
// two steps both give "ajwain" and duplicates are dropped. A bracket at the start stays, so
// "(Fresh) Basil" is not looked for as "basil". A stored address in our own folder counts only by
// its file name, which goes ahead of the ingredient's: "Onion.PNG" becomes "onion". An empty slug
// must give no address at all.
test.each([
  ["Ajwain (Bishop's Weed)", undefined, ["ajwain-bishop-s-weed", "ajwain"]],
  ["Beef Tongue (Pickled)", undefined, ["beef-tongue-pickled", "beef-tongue", "beef"]],
  ["Red Onion", "/ingredient-images/Onion.PNG", ["onion", "red-onion", "red"]],
  ["(Fresh) Basil", undefined, ["fresh-basil", "fresh"]],
  ["豆腐", undefined, []],
])("%s is looked for under its names, the most exact first", (name, stored, slugs) => {
  expect(buildIngredientThumbnailCandidates(name, stored)).toEqual(slugs.map(small));
  // Both sizes of one slug come before the next slug, so "Red Onion" tries the full and the small
  // "onion" before any "red-onion". A close name in the small size thus wins over a vaguer one in
  // full size.
  expect(buildIngredientImageCandidates(name, stored)).toEqual(slugs.flatMap((slug) => [full(slug), small(slug)]));
});

// Unlike "/ingredient-images/Onion.PNG" above, these are kept unchanged: a deeper folder, a query
// or another host means that the file name alone would not lead to the same picture.
test.each([PHOTO, "/ingredient-images/nested/onion.png", "/ingredient-images/onion.png?v=2", "https://x.test/a.jpg"])(
  "a picture that isn't one of ours comes first: %s",
  (address) => {
    expect(buildIngredientThumbnailCandidates("Lemon", address)).toEqual([address, small("lemon")]);
    // The foreign address appears once, without a small partner, because no second size can be
    // derived from it. The name's own pictures still follow in case it fails to load.
    expect(buildIngredientImageCandidates("Lemon", address)).toEqual([address, full("lemon"), small("lemon")]);
  },
);

test("the catalogue decides the picture of its own ingredients, the household that of its own", () => {
  // Name and photo both disagree with the catalogue's picture, so the expected "apple" can only
  // come from the id.
  const apple = { id: "ING-000035", name: "Grandmother's apples", imageUrl: PHOTO, isCustomIngredient: false };
  const own = { id: "custom-1", name: "Lemon", imageUrl: PHOTO, isCustomIngredient: true };
  // For an id the catalogue knows, the photo, the name and the front picture are all left out, and
  // the small picture is the only candidate.
  expect(getIngredientImageUrls(apple, "/front.jpg")).toEqual([small("apple")]);
  // With an unknown id the item's own photo and then its name are used. The slice leaves open
  // which vaguer candidates follow.
  expect(getIngredientImageUrls({ ...apple, id: "ING-999999" }).slice(0, 2)).toEqual([
    PHOTO,
    small("grandmother-s-apples"),
  ]);
  // The front picture is trimmed and goes ahead of the stored photo. "Lemon" adds no candidate
  // here, although the same name does in the tests above.
  expect(getIngredientImageUrls(own, " /front.jpg ")).toEqual(["/front.jpg", PHOTO]);
  // A household's ingredient without a photo gets an empty list, not a catalogue picture that
  // happens to share its name.
  expect(getIngredientImageUrls({ ...own, imageUrl: undefined })).toEqual([]);
  // Trimming has to come before the comparison, or the leading space would let the same photo
  // through twice.
  expect(mergeCustomIngredientImageUrls(PHOTO, ` ${PHOTO}`)).toEqual([PHOTO]);
});
