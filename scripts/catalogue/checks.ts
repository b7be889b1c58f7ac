/*
 * Finds faults in the catalogue's sources and returns each as a text with a file and a line.
 * checkCatalogue reads the sources, builds the tables and the lookup index from them, and hands
 * all of it to the checks. Faults of reading come first in the result, then those of single foods,
 * then those that show only when foods are compared. The checks don't depend on one another, so
 * their order decides only the order of the messages. Faults are collected and not thrown, which
 * lets one run tell many of them.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { groupBy } from "../../src/base/groups";
import { isRecord } from "../../src/base/guards";
import { CONNECTED_MIL_RETIRED_INGREDIENTS } from "../../src/catalogue/catalogueData";
import { buildTables, type CatalogueTables, idOf } from "../../src/catalogue/data/buildTables";
import { type Food, type FoodProblem, type FoodSource, ID_RANGE, readFoods } from "../../src/catalogue/data/readFoods";
import { getDisplayCategory } from "../../src/catalogue/display/categories";
import { ingredientImageSlug } from "../../src/catalogue/display/pictures";
import { buildCatalogueIndex, type CatalogueIndex } from "../../src/catalogue/identity/catalogueIndex";
import { normalizeConnectedMilKey, toConnectedMilInflectionKey } from "../../src/catalogue/identity/keys";
import { resolveConnectedMilIngredientIdentity } from "../../src/catalogue/identity/lookup";
import { resolveConnectedMilIngredientFromRecipeText } from "../../src/catalogue/identity/recipeTextMatch";
import { EXPECTED_PHRASES, KNOWN_WORDS, NEIGHBOURS, UNKNOWN_WORDS } from "./expectations";
import { checkFood, WITHOUT_PACKAGE } from "./foodChecks";
import { AISLES, SHELVES } from "./vocabulary";

/**
 * One catalogue in four stages, each made from the one before: the raw text, the foods read from
 * it, the tables built from the foods, and the index over the tables. Because they belong
 * together, a check can go from a table row back to its food by id.
 */
interface Catalogue {
  readonly sources: readonly FoodSource[];
  readonly foods: readonly Food[];
  readonly tables: CatalogueTables;
  readonly index: CatalogueIndex;
}

type Finding = readonly [Food | undefined, string];

/** What is wrong with the catalogue, each with its place in the sources. */
export function checkCatalogue(sources: readonly FoodSource[]): FoodProblem[] {
  const read = sources.map(readFoods);
  const foods = read.flatMap((source) => source.foods);
  const tables = buildTables(foods);
  const index = buildCatalogueIndex(tables.ingredients, tables.aliases, tables.conflicts);
  // Problems in reading don't end the run: the foods that were read are still checked.
  // CATALOGUE_CHECKS stands further down, which works because this function is called only after
  // the module has loaded.
  const findings = [
    ...foods.flatMap((food) => checkFood(food).map((text): Finding => [food, text])),
    ...CATALOGUE_CHECKS.flatMap((check) => check({ sources, foods, tables, index })),
  ];
  return [
    ...read.flatMap((source) => source.problems),
    ...findings.map(([food, text]) => ({ file: food?.file ?? "src/catalogue/data", line: food?.line ?? 0, text })),
  ];
}

export function formatProblems(problems: readonly FoodProblem[]): string {
  return problems.map(({ file, line, text }) => `${file}:${line} ${text}`).join("\n");
}

/** Faults that show only among all ingredients. */
const CATALOGUE_CHECKS: readonly ((catalogue: Catalogue) => Finding[])[] = [
  checkNumbers,
  checkRanges,
  checkNames,
  checkPictureNames,
  checkSharedPlurals,
  checkConflicts,
  checkPackages,
  checkAisles,
  checkOrder,
  checkPhrases,
  checkKeptRows,
];

const retiredIds = new Set(CONNECTED_MIL_RETIRED_INGREDIENTS.map((row) => row.retiredIngredientId));

/**
 * Each food is compared with the last one before it that had the same id. Of three foods with one
 * number, the second is told against the first and the third against the second.
 */
function checkNumbers({ foods }: Catalogue): Finding[] {
  const owners = new Map<string, Food>();
  return foods.flatMap((food): Finding[] => {
    const id = idOf(food);
    const owner = owners.get(id);
    owners.set(id, food);
    // This has to come before the question of owners. Foods without a number all have 0, and would
    // otherwise be reported as clashing with each other.
    if (food.number === 0) return [[food, `"${food.name}" has no number yet: npm run catalogue gives it one`]];
    if (retiredIds.has(id)) return [[food, `${id} is retired and never comes back`]];
    return owner ? [[food, `"${food.name}" has the number of "${owner.name}"`]] : [];
  });
}

/** Two files that give out the same numbers would clash as soon as two people add ingredients at once. */
function checkRanges({ sources }: Catalogue): Finding[] {
  const ranges = sources
    .map(({ file, text }) => ({
      file,
      first: Number(ID_RANGE.exec(text)?.[1]),
      last: Number(ID_RANGE.exec(text)?.[2]),
    }))
    .sort((a, b) => a.first - b.first);
  // Sorted by their start, ranges are apart if each ends below the start of the next: 1-9 and
  // 10-20 pass, while with 1-10 and 10-20 the first is reported. A source without a range gives
  // NaN, for which every comparison is false, so it is reported too.
  return ranges.flatMap(({ file, first, last }, index): Finding[] =>
    first <= last && last < (ranges[index + 1]?.first ?? Number.POSITIVE_INFINITY)
      ? []
      : [[undefined, `${file}: the ids ${first}-${last} are no range of its own`]],
  );
}

/** Every name and alias leads to one ingredient. */
function checkNames({ foods }: Catalogue): Finding[] {
  const names = new Map<string, Food>();
  const findings: Finding[] = [];
  for (const food of foods) {
    const key = normalizeConnectedMilKey(food.name);
    const owner = names.get(key);
    if (owner) findings.push([food, `"${food.name}" stands in line ${owner.line} of ${owner.file}, too`]);
    else names.set(key, food);
  }
  // Aliases wait until all names are known. In a single pass, an alias equal to a name further
  // down would be missed.
  const aliases = new Map<string, Food>();
  for (const food of foods) {
    for (const { text } of food.aliases) {
      const key = normalizeConnectedMilKey(text);
      const owner = names.get(key) ?? aliases.get(key);
      // A name takes precedence over an alias as owner. An alias that repeats its own food's name
      // is reported, and so is one that leads to another food, but the same alias given twice
      // within one food is let through.
      if (owner === food && names.get(key)) findings.push([food, `"${text}" is the name itself`]);
      else if (owner && owner !== food)
        findings.push([food, `"${text}" leads to "${owner.name}" already (${owner.file})`]);
      aliases.set(key, food);
    }
  }
  return findings;
}

/** The pictures lie in one folder, each under its ingredient's name. */
function checkPictureNames({ foods }: Catalogue): Finding[] {
  // Different names can end in the same slug, as "Lamb S Lettuce" shows with lamb-s-lettuce, so
  // checkNames can't stand in for this. The first food keeps the picture and each later one is
  // reported.
  const owners = groupBy(foods, (food) => ingredientImageSlug(food.name));
  return [...owners].flatMap(([slug, [owner, ...others]]) =>
    others.map((food): Finding => [food, `"${food.name}" and "${owner?.name}" would share the picture ${slug}.jpg`]),
  );
}

/**
 * "Large eggs" are the eggs of the pantry, whatever their size and upbringing. Caramels are sweets, and peppers no
 * spice. Lady fingers are biscuits, ladies' fingers okra.
 */
const INTENDED_PLURALS = new Set(["large egg", "free range egg", "caramel", "lady finger", "pepper"]);

function checkSharedPlurals({ foods, index }: Catalogue): Finding[] {
  const foodById = new Map(foods.map((food) => [idOf(food), food]));
  // The collisions were already found while the index was built. Here they are only freed of the
  // intended ones and put at the line of the first ingredient concerned, with all of them named in
  // the message.
  return index.inflectionCollisions
    .filter(({ key }) => !INTENDED_PLURALS.has(key))
    .map(({ key, ingredientIds }) => {
      const owners = ingredientIds.map((id) => foodById.get(id));
      return [owners[0], `plurals of "${key}" could be any of ${owners.map((food) => food?.name).join(", ")}`];
    });
}

/** Longer names are found before shorter ones. As a conflict they would hide "onions, for the soup". */
function checkConflicts({ foods, index }: Catalogue): Finding[] {
  return foods.flatMap((food) => {
    // A conflict is reported if its text is itself an ingredient and contains every word of this
    // food's name. For Moon with "not Moon Pie", Moon Pie is found and contains "moon", so the
    // "not" is needless. A conflict that lacks one of the name's words is left alone.
    const nameWords = toConnectedMilInflectionKey(food.name).split(" ");
    return food.conflicts
      .filter(({ text }) => !KEPT_CONFLICTS.has(text) && resolveConnectedMilIngredientIdentity(text, index))
      .filter(({ text }) => nameWords.every((word) => toConnectedMilInflectionKey(text).split(" ").includes(word)))
      .map(({ text }): Finding => [food, `"${text}" is an ingredient of its own and needs no "not"`]);
  });
}

/**
 * Compared with the conflict exactly as written in the source, capitals included.
 */
const KEPT_CONFLICTS = new Set(["Cream Cheese", "Sour Cream"]);

function checkPackages({ foods, tables }: Catalogue): Finding[] {
  const items = new Map(tables.pantryCatalog.map((item) => [item.id, item]));
  // Only an item with an empty list of packages is reported. A food that has no item in the pantry
  // table gives undefined here and passes.
  return foods
    .filter((food) => !WITHOUT_PACKAGE.has(food.name) && items.get(idOf(food))?.packageSizes.length === 0)
    .map((food) => [food, `no package of "${food.name}" is in the unit in which it is stocked`]);
}

function checkAisles({ foods, tables }: Catalogue): Finding[] {
  const foodById = new Map(foods.map((food) => [idOf(food), food]));
  return tables.pantryCatalog.flatMap((item): Finding[] => {
    // The shelf is the one that getDisplayCategory gives for the finished item, not the heading in
    // the source, so a fault in the step between them shows as well.
    const { category = "", subCategory = "" } = getDisplayCategory(item) ?? {};
    if (AISLES.has(category) && SHELVES.has(subCategory)) return [];
    return [[foodById.get(item.id), `"${item.name}" would stand under "${category} / ${subCategory}", no known shelf`]];
  });
}

function checkOrder({ tables }: Catalogue): Finding[] {
  const order = tables.ingredients.map((row) => row.ingredientName);
  return NEIGHBOURS.filter((names) => {
    // Every name must stand at its own distance from the first. If Brown Ale slips in after
    // Brötchen, Brown Bread is found one place too late. A first name that is missing gives -1,
    // and the comparison fails for it as well.
    const start = order.indexOf(names[0]!);
    return names.some((name, index) => order[start + index] !== name);
  }).map((names) => [undefined, `another name has come between ${names.join(", ")}`]);
}

function checkPhrases({ index }: Catalogue): Finding[] {
  const nameOf = (phrase: string) => resolveConnectedMilIngredientFromRecipeText(phrase, index)?.ingredientName;
  return [
    ...Object.entries(EXPECTED_PHRASES).flatMap(([name, phrases]) =>
      phrases
        .filter((phrase) => nameOf(phrase) !== name)
        .map((phrase): Finding => [undefined, `"${phrase}" finds ${nameOf(phrase) ?? "nothing"}, not ${name}`]),
    ),
    ...KNOWN_WORDS.filter((word) => !nameOf(word)).map((word): Finding => [undefined, `"${word}" finds nothing`]),
    ...UNKNOWN_WORDS.flatMap((word): Finding[] => {
      // This asks for a name or alias, not for a reading of recipe text as nameOf does.
      // "strawberry yoghurt" needs the difference: in a recipe it must find Flavoured Yoghurt, yet
      // it may not be an ingredient itself.
      const found = resolveConnectedMilIngredientIdentity(word, index);
      return found ? [[undefined, `"${word}" is no ingredient, yet it finds ${found.ingredientName}`]] : [];
    }),
  ];
}

/** One row that must stay: its name, and the facts that its rows in the tables must hold. */
type KeptRow = { readonly name: string; readonly id?: string } & {
  readonly [Table in keyof CatalogueTables]?: readonly unknown[];
};

function checkKeptRows({ foods, tables }: Catalogue): Finding[] {
  const foodByName = new Map(foods.map((food) => [food.name, food]));
  // Each line is a JSON object of its own. The trim removes the line break at the end, which would
  // otherwise leave an empty last line that JSON.parse throws on.
  const lines = readFileSync(join(import.meta.dirname, "keptRows.jsonl"), "utf8")
    .trim()
    .split("\n");
  // Grouped once for all lines, so that each kept row looks up its ingredient's rows by id and
  // does not search whole tables.
  const rowsById = Object.entries(tables).map(
    ([table, rows]) => [table, groupBy<{ ingredientId: string }, string>(rows, (row) => row.ingredientId)] as const,
  );
  return lines.flatMap((line): Finding[] => {
    // What remains after name and id are the expected facts, listed by table. A table that the
    // line doesn't mention expects nothing.
    const { name, id, ...facts } = JSON.parse(line) as KeptRow;
    const food = foodByName.get(name);
    // A missing name or a changed number ends the check of this line, so a renamed ingredient
    // brings one message and not one for each of its facts.
    if (!food) return [[undefined, `${name} (${id ?? "any number"}) must stay in the catalogue`]];
    if (id && id !== idOf(food)) return [[food, `${name} must keep the number ${id}`]];
    return rowsById.flatMap(([table, groups]) => {
      const expected = facts[table as keyof CatalogueTables] ?? [];
      const rows = groups.get(idOf(food)) ?? [];
      return expected
        .filter((fact) => !rows.some((row) => holds(row, fact)))
        .map((fact): Finding => [food, `${name} must keep this in ${table}: ${JSON.stringify(fact)}`]);
    });
  });
}

/**
 * Compares only what is expected: an object may have further fields, at any depth, so {a: 1} is
 * held by {a: 1, b: 2}. Arrays must agree in length and order, so [1] is not held by [1, 2].
 * Anything else has to be strictly equal. New columns in a table therefore don't disturb the kept
 * rows, while a longer list does.
 */
function holds(value: unknown, expected: unknown): boolean {
  if (Array.isArray(expected)) {
    return (
      Array.isArray(value) && value.length === expected.length && expected.every((part, i) => holds(value[i], part))
    );
  }
  if (!isRecord(expected)) return value === expected;
  return isRecord(value) && Object.entries(expected).every(([key, part]) => holds(value[key], part));
}
