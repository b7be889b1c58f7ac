import { memoizeByObject } from "../../base/memo";
import { supplyList } from "../../shopping/shopChecklist";
import type { HouseholdSupplyCard } from "../../shopping/supplyCards";

type SupplyKind = "kitchen-consumable" | "other";

/** What many households buy for their kitchen and don't eat. */
const KITCHEN =
  "Dishwashing Liquid; Dishwasher Tablets; Dishwasher Powder; Dishwasher Salt; Dishwasher Rinse Aid; Dishwasher Cleaner; Dish Sponges; Scouring Pads; Steel Wool Pads; Dish Brush Refills; Kitchen Cleaning Cloths; Microfibre Cloths; Paper Towels; Kitchen Surface Cleaner; Kitchen Disinfectant; Kitchen Degreaser; Oven Cleaner; Stainless Steel Cleaner; Ceramic Hob Cleaner; Drain Cleaner; Rubber Gloves; Hand Soap; Scouring Powder; Kitchen Bin Bags; Recycling Bags; Compostable Caddy Liners; Aluminium Foil; Cling Wrap; Baking Paper; Wax Paper; Sandwich Bags; Resealable Storage Bags; Freezer Bags; Ice Cube Bags; Vacuum Sealer Bags; Disposable Food Containers; Food Storage Labels; Air Fryer Liners; Roasting Bags; Cupcake Cases; Piping Bags; Coffee Filters; Cheesecloth; Wooden Skewers; Toothpicks; Kitchen Twine; Paper Napkins; Paper Plates; Paper Bowls; Disposable Cups; Disposable Cutlery; Drinking Straws; Matches; Water Filter Cartridges; Cooker Hood Filters; Fridge Deodorisers".split(
    "; ",
  );
/** And for the rest of the house. */
const OTHER =
  "Toilet Paper; Washing Powder; Tile Cleaner; Bleach; Caustic Soda; Fabric Softener; Floor Polish; Furniture Polish; Shoe Polish; Shoe Whitener; Stain Remover; Soap; Shampoo; Toothpaste; Laundry Detergent; Bin Bags".split(
    "; ",
  );

/** What a line of a slip is, where it names something that nobody eats. */
export function findSupplyKind(description: string): SupplyKind | undefined {
  const words = ` ${toWords(description)} `;
  return listNames(supplyList.read().value).find(([name]) => words.includes(` ${name} `))?.[1];
}

const listNames = memoizeByObject((cards: readonly HouseholdSupplyCard[]): readonly (readonly [string, SupplyKind])[] =>
  [
    ...cards.filter(({ archivedAt }) => !archivedAt).map((card) => [card.name, card.inventoryDomain] as const),
    ...KITCHEN.map((name) => [name, "kitchen-consumable"] as const),
    ...OTHER.map((name) => [name, "other"] as const),
  ].flatMap(([name, kind]) => {
    const words = toWords(name);
    return words.length > 2 ? [[words, kind] as const] : [];
  }),
);

/** Small letters without accents and plurals, so that "DISHWASHER TABS" is near enough. */
function toWords(text: string): string {
  return text
    .normalize("NFKD")
    .replace(/\p{M}/gu, "")
    .toLowerCase()
    .replace(/\btabs?\b/g, "tablet")
    .split(/[^a-z0-9]+/)
    .map((word) => word.replace(/(?<=\w{3})s$/, ""))
    .join(" ")
    .trim();
}
