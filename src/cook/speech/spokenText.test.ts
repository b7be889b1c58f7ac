import { expect, test } from "vitest";
import { toSpokenText } from "./spokenText";

test.each([
  ["Bake at 180°C", "Bake at 180 degrees Celsius"],
  ["Heat to 350 ° F", "Heat to 350 degrees Fahrenheit"],
  ["2 tbsp oil", "2 tablespoons oil"],
  ["1 tbsp oil", "1 tablespoon oil"],
  ["1/2 tsp salt", "1/2 teaspoons salt"],
  ["1,0 kg", "1,0 kilogram"],
  ["250ml milk", "250 millilitres milk"],
  ["2 fl oz rum", "2 fluid ounces rum"],
  ["3 lbs", "3 pounds"],
  ["salt (tsp)", "salt (teaspoons)"],
  ["e.g. hake", "e.g. hake"],
  ["2 size L eggs", "2 size L eggs"],
])("«%s» is read «%s»", (text, spoken) => {
  expect(toSpokenText(text)).toBe(spoken);
});
