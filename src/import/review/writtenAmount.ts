import { isMetricUnit } from "../../parsing/quantity";
import type { RecipeIngredient } from "../../recipes/recipeRecords";

const FRACTIONS = ["1/8", "1/4", "1/3", "3/8", "1/2", "5/8", "2/3", "3/4", "7/8"].map((text) => {
  const [part = 0, whole = 1] = text.split("/").map(Number);
  return { text, value: part / whole };
});

/** A row's amount as cooks write it: "1 1/2 cup" where 1.5 is stored. Grams and litres stay decimal. */
export function writeAmount({ quantity, unit }: Pick<RecipeIngredient, "quantity" | "unit">): string {
  const amount = typeof quantity === "number" && !isMetricUnit(unit) ? writeFraction(quantity) : String(quantity);
  return [amount, unit === "each" ? "" : unit].filter((part) => part !== "").join(" ");
}

function writeFraction(amount: number): string {
  const whole = Math.floor(amount);
  // A third is stored as 0.333.
  const fraction = FRACTIONS.find(({ value }) => Math.abs(amount - whole - value) < 0.001);
  if (!fraction) return String(amount);
  return whole > 0 ? `${whole} ${fraction.text}` : fraction.text;
}
