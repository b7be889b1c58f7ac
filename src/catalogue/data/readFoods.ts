import type { CatalogueUnit } from "../catalogueData";

// The foods are written for people; README.md beside this file explains the form that is read here.

export interface FoodSource {
  readonly file: string;
  readonly text: string;
}

export interface FoodPackage {
  readonly label: string;
  readonly size: number;
  readonly unit: CatalogueUnit;
  /** 1 for the usual package, 2 for a second choice. */
  readonly priority: 1 | 2;
}

/** What one, half and quarter cup, a tablespoon and a teaspoon hold. */
export interface FoodMeasure {
  readonly form: string;
  readonly unit: "gram" | "ml";
  readonly amounts: readonly (number | undefined)[];
}

export interface FoodPiece {
  readonly form: string;
  readonly weight: number;
  /** Where it isn't the ingredient's own stock unit. */
  readonly unit?: "gram" | "ml";
  /** Small, medium and large; or small and large where the medium one weighs the usual weight. */
  readonly sizes: readonly number[];
}

/** What a line says about its ingredient, or a section about all those under it. */
interface Facts {
  storage?: "pantry" | "fridge" | "freezer";
  /** Where the packages don't tell it. */
  stockUnit?: "gram" | "ml" | "each";
  packages: FoodPackage[];
  /** The package that shopping names, where it isn't one of the packages above. */
  soldAs?: FoodPackage;
  measures: FoodMeasure[];
  pieces: FoodPiece[];
  nonStock?: true;
  alwaysInStock?: true;
  added?: string;
}

/** A name, and the kind of name that may stand behind it in brackets. */
interface FoodName {
  readonly text: string;
  readonly kind: string;
}

export interface Food extends Readonly<Facts> {
  readonly file: string;
  readonly line: number;
  /** 0 while a new line waits for its number. */
  readonly number: number;
  readonly name: string;
  readonly category: string;
  readonly subcategory: string;
  readonly aliases: FoodName[];
  readonly conflicts: FoodName[];
  note?: string;
}

export interface FoodProblem {
  readonly file: string;
  readonly line: number;
  readonly text: string;
}

/** The numbers that a source may give to its new ingredients, so that several people can add some at once. */
export const ID_RANGE = /^ids (\d+)-(\d+)$/m;

/** The foods of one source, and what could not be read. */
export function readFoods({ file, text }: FoodSource): { foods: Food[]; problems: FoodProblem[] } {
  const foods: Food[] = [];
  const problems: FoodProblem[] = [];
  let section: { category: string; subcategory: string; facts: Facts } | undefined;
  let food: Food | undefined;

  for (const [index, written] of text.split("\n").entries()) {
    const line = index + 1;
    const report = (problem: string) => problems.push({ file, line, text: problem });
    const content = written.trim();
    if (content === "" || ID_RANGE.test(content)) continue;
    const [head = "", ...items] = content.split(";").map((part) => part.trim());
    if (written.startsWith(" ")) {
      if (!food || !readDetail(content, food)) report(`"${content}" begins with none of also, not and note`);
    } else if (head.startsWith("#")) {
      const [category = "", subcategory = ""] = head.slice(1).split(" / ");
      section = { category: category.trim(), subcategory, facts: readFacts(items, report) };
      food = undefined;
    } else if (section) {
      const [, number = "0", name = ""] = /^(?:(\d{4}) )?(.*)$/.exec(head) ?? [];
      const { category, subcategory } = section;
      food = {
        ...withSection(readFacts(items, report), section.facts),
        ...{ file, line, number: Number(number), name, category, subcategory, aliases: [], conflicts: [] },
      };
      foods.push(food);
    } else report("an ingredient before the first section");
  }
  return { foods, problems };
}

/** An ingredient's own packages, measures or pieces replace all those of its section. */
function withSection(own: Facts, section: Facts): Facts {
  const { soldAs, packages } = own.packages.length > 0 || own.soldAs ? own : section;
  return {
    ...section,
    ...own,
    soldAs,
    packages,
    measures: own.measures.length > 0 ? own.measures : section.measures,
    pieces: own.pieces.length > 0 ? own.pieces : section.pieces,
  };
}

function readDetail(content: string, food: Food): boolean {
  const [, word, rest = ""] = /^(also|not|note) (.+)$/.exec(content) ?? [];
  if (word === "also") food.aliases.push(...readNames(rest));
  else if (word === "not") food.conflicts.push(...readNames(rest));
  else if (word === "note") food.note = rest;
  return word !== undefined;
}

function readNames(list: string): FoodName[] {
  return list.split(",").map((name) => {
    const [, text = "", kind = ""] = /^([^[]*)(?:\[(.*)\])?$/.exec(name.trim()) ?? [];
    return { text: text.trim(), kind };
  });
}

function readFacts(items: readonly string[], report: (problem: string) => void): Facts {
  const facts: Facts = { packages: [], measures: [], pieces: [] };
  for (const item of items) {
    const known = ITEMS.some(([pattern, read]) => {
      const match = pattern.exec(item);
      if (match) read(facts, match.slice(1));
      return match !== null;
    });
    if (!known) report(`"${item}" is no package, measure, weight or place`);
  }
  return facts;
}

const UNITS: Record<string, CatalogueUnit> = { g: "gram", kg: "kg", ml: "ml", litre: "litre", each: "each" };

/** What may stand between semicolons. The first pattern that fits reads the item. */
const ITEMS: readonly [RegExp, (facts: Facts, parts: readonly (string | undefined)[]) => void][] = [
  [
    /^(pantry|fridge|freezer)$/,
    (facts, [place]) => {
      facts.storage = place as Facts["storage"];
    },
  ],
  [
    /^(or |sold as )?(\d+) (g|kg|ml|litre|each) ([a-z ]+)$/,
    (facts, [role, size, unit = "", label = ""]) => {
      const priority = role === undefined && facts.packages.length > 0 ? 2 : 1;
      const read = { label, size: Number(size), unit: UNITS[unit] ?? "gram", priority } as const;
      if (role === "sold as ") facts.soldAs = read;
      else facts.packages.push(read);
    },
  ],
  [
    /^(cup|tbsp|tsp)(?: (.+))? ([\d./]+)( ml)?$/,
    (facts, [measure = "", form = "as sold", amounts = "", ml]) => {
      const numbers = amounts.split("/").map(Number);
      facts.measures.push({ form, unit: ml ? "ml" : "gram", amounts: completeMeasure(measure, numbers) });
    },
  ],
  [
    /^in (ml|each)$/,
    (facts, [unit]) => {
      facts.stockUnit = unit as Facts["stockUnit"];
    },
  ],
  [
    /^never stocked$/,
    (facts) => {
      facts.nonStock = true;
    },
  ],
  [
    /^always in stock$/,
    (facts) => {
      facts.alwaysInStock = true;
    },
  ],
  [
    /^added (\d{4}-\d\d-\d\d)$/,
    (facts, [day]) => {
      facts.added = day;
    },
  ],
  [
    /^(\D.*?) ([\d.]+)(?: (g|ml))?(?: \(([\d./]+)\))?$/,
    (facts, [form = "", weight, unit, sizes]) => {
      facts.pieces.push({
        form,
        weight: Number(weight),
        unit: unit === undefined ? undefined : unit === "g" ? "gram" : "ml",
        sizes: sizes?.split("/").map(Number) ?? [],
      });
    },
  ],
];

/** A single amount gives those of the other measures: a cup is taken as 16 tablespoons or 48 teaspoons. */
function completeMeasure(measure: string, amounts: readonly number[]): (number | undefined)[] {
  const [amount = 0] = amounts;
  if (measure === "tsp") return [undefined, undefined, undefined, roundAmount(amount * 3), amount];
  if (measure === "tbsp") return [undefined, undefined, undefined, amount, roundAmount(amount / 3)];
  if (amounts.length > 1) return [...amounts];
  const parts = [amount, ...[2, 4, 16, 48].map((count) => roundAmount(amount / count))];
  // A spoon of leaves is no weight worth telling.
  return amount < 16 ? parts.slice(0, 3) : parts;
}

function roundAmount(amount: number): number {
  return amount < 2.5 ? Math.round(amount * 10) / 10 : Math.round(amount);
}
