import { expect, test } from "vitest";
import { getCatalogueItems } from "./catalogueItems";
import { describeUsualSizes } from "./usualSizes";

test.each([
  ["Chopped Tomato", "1 punnet is 250 g. 1 tin is 410 g."],
  ["Onion", "1 onion is about 110 g. 1 bag is 1 kg."],
  ["Cola", "1 can is about 330 ml. 1 bottle is 1 litre."],
])("who counts %s reads what one comes to", (name, sizes) => {
  expect(describeUsualSizes([...getCatalogueItems().values()].find((item) => item.name === name)!)).toBe(sizes);
});
