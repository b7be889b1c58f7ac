/*
 * Checks choosePicture against the real picture table: first with names whose picture depends on
 * the order of words, the shelf or the category, then with one made-up name on each known section.
 * Both tests go through a helper that turns a picture into short text.
 */
import { expect, test } from "vitest";
import { KNOWN_SECTIONS } from "../catalogue/vocabulary";
import { choosePicture } from "./choosePicture";

/**
 * Takes a section as "category / subcategory" and gives the main drawing's name, followed by " + "
 * and the food beside it where there is one. Colours are left out, so a change of colour in the
 * table fails no test here.
 */
function choose(ingredientName: string, section: string): string {
  const [category = "", subcategory = ""] = section.split(" / ");
  const { main, beside } = choosePicture({ ingredientName, category, subcategory });
  return [main.name, ...(beside ? [beside.name] : [])].join(" + ");
}

// The rows cover the different ways to a picture. In "Coconut Ice Cream" the food stands before
// the vessel's phrase. In "Peanut Butter" the phrase spans both words, so the search is repeated
// without the last one and finds the peanut. "Canned Tuna" gets its tin from the shelf, while
// "Tuna" on a fish shelf has no vessel. Where neither name nor subcategory is known, the category
// decides.
test.each([
  ["Lemon", "Fruit / Citrus", "🍋"],
  ["Lemon Pepper", "Spices & Seasonings / Spice & Seasoning Blends", "grains + 🍋"],
  ["Peppers", "Spices & Seasonings / Pepper & Peppercorns", "grains"],
  ["Peanut Butter", "Oils, Sauces & Condiments / Nut & Seed Butters & Pastes", "jar + 🥜"],
  ["Coconut Ice Cream", "Sweets & Snacks / Desserts & Frozen Treats", "🍨 + 🥥"],
  ["Canned Tuna", "Canned, Jarred & Preserved / Canned Fish & Seafood", "tin + 🐟"],
  ["Tuna", "Seafood / Fish", "🐟"],
  ["Moonfish", "Seafood / Fish", "🐟"],
  ["Moon Shoots", "Vegetables / A New Shelf", "🥬"],
])("%s of %s is shown as %s", (name, section, picture) => {
  expect(choose(name, section)).toBe(picture);
});

// A section without any picture makes choosePicture throw, and that fails this test. A section
// added to the vocabulary therefore needs a row in the table for its subcategory or its category.
test("whatever a shelf will hold one day has a picture", () => {
  for (const section of KNOWN_SECTIONS) expect(choose("Moonstuff", section)).not.toBe("");
});
