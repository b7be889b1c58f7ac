/*
 * Holds the real catalogue to its checks, then shows that the checks speak up when a made-up
 * source is added or a row is altered. The remaining tests look at the numbering of new
 * ingredients and at what the finished tables yield: packages, spoon weights and the share of
 * recipe names that find an ingredient. The fault cases build on the real sources, so when the
 * first test fails, look there before trusting the others.
 */
import { expect, test } from "vitest";
import { CONNECTED_MIL_CUP_SPOON_WEIGHTS, CONNECTED_MIL_PANTRY_CATALOG } from "../../src/catalogue/catalogueTables";
import { FOOD_SOURCES } from "../../src/catalogue/data/foodSources";
import { getConnectedMilFactoryDefault } from "../../src/catalogue/purchase/packageRules";
import { convertUnitQuantity } from "../../src/catalogue/units/convert";
import { checkCatalogue } from "./checks";
import { NAMES_BY_USE, readNameUses, shareOfUses } from "./coverage";
import { giveIds } from "./giveIds";

test("the catalogue is in order", () => {
  expect(checkCatalogue(FOOD_SOURCES)).toEqual([]);
});

test.each([
  ["9001 Moon Berry; each 2\n9001 Star Berry; each 2", /"Star Berry" has the number of "Moon Berry"/],
  ["Moon Berry; each 2", /"Moon Berry" has no number yet/],
  ["1603 Moon Berry; each 2", /ING-001603 is retired/],
  ["9001 Moon berry; each 2", /not in title case/],
  ["9001 Chilies Pepper; each 2", /"Chilies Pepper" stands in line \d+ of .*vegetables/],
  ["9001 Lamb S Lettuce; each 2", /would share the picture lamb-s-lettuce.jpg/],
  ["9001 Moon Berry; each 2\n  also Aubergine", /"Aubergine" leads to "Eggplant" already/],
  ["9001 Moon Berry; each 2\n  also Carrots", /plurals of "carrot" could be any of/],
  ["9001 Moon Berry; each 2; 500 g moon", /"moon" is no package word/],
  ["9001 Moon Berry; each 2; 1 each punnet", /no package of "Moon Berry" is in the unit/],
  ["9001 Moon Berry; can 400; tin 410", /"tin" and another piece are one unit/],
  ["9001 Moon Berry; cup 2000", /no cup or spoon/],
  ["9001 Moon Berry", /neither a measure nor the weight of a piece/],
  ["9001 Moon Berry; each 2; frigde", /"frigde" is no package, measure, weight or place/],
  ["9001 Moon Berry; each 2\n  aka Moonberry", /begins with none of also, not and note/],
  ["9001 Brown Ale; each 2", /another name has come between Brötchen, Brown Bread/],
  ["9001 Moon Pie; each 2\n9002 Moon; each 2\n  not Moon Pie", /"Moon Pie" is an ingredient of its own/],
  ["9001 Strawberry Yoghurt; each 2", /"strawberry yoghurt" is no ingredient/],
  ["# Fruit / Exotics; 125 g punnet\n9001 Moon Berry; each 2", /would stand under "Fruit \/ Exotics"/],
])("a fault is told with its place: %s", (lines, message) => {
  // The made-up source has its own range of ids and a valid heading, so a case needs only the
  // lines that are at fault. A case may bring a second heading, as the last one does.
  const text = `\nids 9000-9099\n\n# Fruit / Berries; 125 g punnet\n\n${lines}\n`;
  const problems = checkCatalogue([...FOOD_SOURCES, { file: "new", text }]);
  // One matching message is enough, since a faulty line may set off other checks as well.
  expect(problems.map((problem) => problem.text)).toContainEqual(expect.stringMatching(message));
});

test("a row that must stay is missed when its line changes", () => {
  const changed = FOOD_SOURCES.map(({ file, text }) => ({ file, text: text.replace("101/118/136", "100/118/136") }));
  // The altered row is still well formed, so only the comparison with the kept rows notices it.
  // toEqual also proves that the change causes no second finding.
  expect(checkCatalogue(changed)).toEqual([
    expect.objectContaining({ file: expect.stringMatching("fruit"), text: expect.stringMatching("Banana must keep") }),
  ]);
});

test("new ingredients take the free numbers of their file, and no number moves", () => {
  // In the range 1602-1610, 1602 is in use in file b, 1603 is retired and 1604 belongs to Old. New
  // therefore gets 1605 and Newer 1606, from top to bottom.
  const text = "ids 1602-1610\n# Fruit / Berries\nNew\n1604 Old\nNewer";
  expect(
    giveIds([
      { file: "a", text },
      { file: "b", text: "ids 1-9\n# Fruit / Berries\n1602 Moved Away" },
    ])[0]?.text,
  ).toBe("ids 1602-1610\n# Fruit / Berries\n1605 New\n1604 Old\n1606 Newer");
  expect(() => giveIds([{ file: "a", text: "ids 1-1\n# Fruit / Berries\nOne\nTwo" }])).toThrow("no number is left");
});

test("pantry items start with the packages that the package rules give", () => {
  for (const item of CONNECTED_MIL_PANTRY_CATALOG) {
    const { defaultPurchaseUnit, commonPurchaseSize, commonPurchaseUnit, packageLabel, packageSizes } = item;
    // toMatchObject lets the package rules return further fields; these five have to agree.
    expect(getConnectedMilFactoryDefault(item.id)).toMatchObject({
      ...{ defaultPurchaseUnit, commonPurchaseSize, commonPurchaseUnit, packageLabel, packageSizes },
    });
  }
});

test("what is measured by cup is weighed by every spoon", () => {
  const weighed = CONNECTED_MIL_CUP_SPOON_WEIGHTS.filter((row) => row.unit === "gram");
  // An ingredient fails if even one of the four units can't be turned into grams. Collecting the
  // names makes a failure say which ingredients are concerned.
  const failing = weighed.filter(({ ingredientId }) =>
    (["cup", "tablespoon", "teaspoon", "ml"] as const).some(
      (fromUnit) => !convertUnitQuantity({ quantity: 1, fromUnit, toUnit: "gram", ingredientId }).ok,
    ),
  );
  expect(failing.map((row) => row.ingredientName)).toEqual([]);
});

test("recipes find their ingredients", () => {
  // The share is weighted by use: a name used 100 times counts as much as 100 names used once.
  expect(shareOfUses(readNameUses(NAMES_BY_USE), ({ found }) => found !== undefined)).toBeGreaterThan(0.96);
});
