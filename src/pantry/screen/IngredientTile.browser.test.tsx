import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { render } from "../../testing/render";
import { IngredientTile } from "./IngredientTile";

const apple = { id: "ING-000035", name: "Apple", isCustomIngredient: false } as const;
const kilos = { quantityLabel: "2", unitLabel: "kg" };

test.each([
  [{ ...kilos, availability: "enough" }, {}, "Enough Apple 2 kg"],
  [{ unitLabel: "g", availability: "low" }, {}, "Low Apple 0 g"],
  [{ availability: "empty" }, {}, "Empty Apple"],
  [{ quantityLabel: "0", unitLabel: "g", availability: "empty" }, { isAlwaysInStock: true }, "Apple Always in stock"],
  [{ ...kilos, availability: "enough" }, { isAlwaysInStock: true }, "Enough Apple 2 kg"],
  [{ ...kilos, availability: "unknown" }, {}, "Apple 2 kg Unknown"],
  [{ ...kilos, availability: "unknown" }, { showStockStatus: false }, "Apple 2 kg"],
  [{ ...kilos, availability: "low" }, { showStockStatus: false, showCurrentStock: false }, "Apple"],
  [{ quantityLabel: "", unitLabel: "kg" }, {}, "Apple kg"],
] as const)("a tile tells the stock %j, as far as %j allows", (stock, settings, text) => {
  render(<IngredientTile ingredient={{ ...apple, ...stock }} onOpenIngredient={() => {}} {...settings} />);
  const spoken = [...document.querySelectorAll("span")].filter(
    (part) => part.childElementCount === 0 && part.textContent,
  );
  expect(spoken.map((part) => part.textContent).join(" ")).toBe(text);
});

test("a press on a tile opens its ingredient", async () => {
  const onOpenIngredient = vi.fn();
  render(<IngredientTile ingredient={apple} onOpenIngredient={onOpenIngredient} />);
  await page.getByRole("button", { name: "Apple" }).click();
  expect(onOpenIngredient).toHaveBeenCalledExactlyOnceWith("ING-000035");
});
