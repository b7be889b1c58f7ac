import { memoizeByObject } from "../../base/memo";
import { compareNames } from "../../base/order";
import { type DisplayCategory, findOutcome, type ItemTexts } from "./categoryConditions";
import { DISPLAY_CATEGORY_SECONDARY_PLACEMENTS } from "./categoryPlacements";
import {
  DISPLAY_CATEGORY_ALIASES,
  DISPLAY_CATEGORY_ITEM_OVERRIDES,
  DISPLAY_CATEGORY_REGROUPING,
  DISPLAY_SUBCATEGORY_RULES,
} from "./categoryRules";

/** What an item is sorted by: pantry items and their templates are passed as they are. */
interface CategorizedItem {
  readonly name: string;
  readonly category?: string | undefined;
  readonly subCategory?: string | undefined;
}

/** The aisle and shelf where an item is at home, or undefined for one without a category. */
export function getDisplayCategory(item: CategorizedItem): DisplayCategory | undefined {
  return findHome(item, readTexts(item));
}

export function formatDisplayCategoryLabel(item: CategorizedItem, separator = " / "): string {
  const home = getDisplayCategory(item);
  return home ? [home.category, home.subCategory].filter(Boolean).join(separator) : "";
}

/**
 * Everywhere an item is listed: its home first, then the other places where people look for it. Searches ask for it on
 * each keystroke.
 */
export const listDisplayCategoryPlacements = memoizeByObject((item: CategorizedItem): readonly DisplayCategory[] => {
  const texts = readTexts(item);
  const home = findHome(item, texts);
  const found = home ? [home] : [];
  for (const [placement, fits] of DISPLAY_CATEGORY_SECONDARY_PLACEMENTS) if (fits(texts)) found.push(placement);
  // A later entry for the same place keeps the earlier position.
  return [...new Map(found.map((placement) => [keyOf(placement), placement])).values()];
});

export function listDisplayCategories(items: readonly CategorizedItem[], includeAll = true): string[] {
  const names = new Set(includeAll ? [ALL] : []);
  for (const item of items) for (const { category } of listDisplayCategoryPlacements(item)) names.add(category);
  return sortDisplayCategoryNames([...names]);
}

export function listDisplaySubcategories(items: readonly CategorizedItem[], category: string): string[] {
  const isWanted = matchName(category);
  const names = new Set<string>();
  for (const item of items) {
    for (const placement of listDisplayCategoryPlacements(item)) {
      if (placement.subCategory !== "" && isWanted(placement.category)) names.add(placement.subCategory);
    }
  }
  return sortDisplayCategoryNames([...names]);
}

export function matchesDisplayCategoryFilter(item: CategorizedItem, category: string, subCategory: string): boolean {
  const shelf = subCategory.trim();
  if (isOpen(category.trim()) && shelf === "") return true;
  const isWanted = matchName(category);
  return listDisplayCategoryPlacements(item).some(
    (placement) => isWanted(placement.category) && (shelf === "" || placement.subCategory === shelf),
  );
}

/** The names of all an item's placements, for searches that also look at aisles. */
export function buildDisplayCategorySearchText(item: CategorizedItem): string {
  return listDisplayCategoryPlacements(item)
    .flatMap(({ category, subCategory }) => [category, subCategory])
    .filter(Boolean)
    .join(" ")
    .toLowerCase();
}

/** "All" first, the rest as the reader's language sorts them. */
export function sortDisplayCategoryNames(names: readonly string[]): string[] {
  const isAll = (name: string) => name.trim().toLowerCase() === "all";
  return [...names].sort((a, b) => Number(isAll(b)) - Number(isAll(a)) || compareNames(a, b));
}

/** The filter value that stands for every category. */
const ALL = "All";

const isOpen = (category: string) => category === "" || category === ALL;

function matchName(wanted: string): (category: string) => boolean {
  const name = wanted.trim();
  return isOpen(name) ? () => true : (category) => category === name;
}

function keyOf({ category, subCategory }: DisplayCategory): string {
  return `${category.trim()}::${subCategory.trim()}`.toLowerCase();
}

function readTexts({ name, category = "", subCategory = "" }: CategorizedItem): ItemTexts {
  const writtenSubCategory = subCategory.trim();
  return {
    name: name.trim().toLowerCase(),
    category: category.trim().toLowerCase(),
    subCategory: writtenSubCategory.toLowerCase(),
    writtenSubCategory,
  };
}

function findHome(item: CategorizedItem, texts: ItemTexts): DisplayCategory | undefined {
  if (texts.category === "") return undefined;
  const override = DISPLAY_CATEGORY_ITEM_OVERRIDES.get(texts.name);
  if (override) return override;
  const category =
    findOutcome(DISPLAY_CATEGORY_REGROUPING.get(texts.category), texts) ??
    DISPLAY_CATEGORY_ALIASES.get(texts.category) ??
    (item.category ?? "").trim();
  const subCategory = findOutcome(DISPLAY_SUBCATEGORY_RULES.get(category), texts) ?? texts.writtenSubCategory;
  return { category, subCategory };
}
