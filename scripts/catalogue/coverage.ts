import { readFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { resolveConnectedMilIngredientIdentity } from "../../src/catalogue/identity/lookup";
import { resolveConnectedMilIngredientFromRecipeText } from "../../src/catalogue/identity/recipeTextMatch";

/** What some 21,000 lines of real recipes call their ingredients, with how often. */
export const NAMES_BY_USE = join(import.meta.dirname, "namesByUse.tsv");

interface NameUse {
  readonly name: string;
  readonly uses: number;
  /** The ingredient that the name finds in a recipe. */
  readonly found?: string | undefined;
  /** Whether it is a name or alias as it stands, without any reading of "fresh", "chopped" and the like. */
  readonly exact: boolean;
}

export function readNameUses(file: string): NameUse[] {
  const rows = readFileSync(file, "utf8").trim().split("\n").slice(1);
  return rows.map((row) => {
    const [uses, name = ""] = row.split("\t");
    return {
      name,
      uses: Number(uses),
      found: resolveConnectedMilIngredientFromRecipeText(name)?.ingredientName,
      exact: resolveConnectedMilIngredientIdentity(name) !== undefined,
    };
  });
}

/** The share of all uses whose name passes the test. */
export function shareOfUses(names: readonly NameUse[], passes: (name: NameUse) => boolean): number {
  const count = (counted: readonly NameUse[]) => counted.reduce((sum, { uses }) => sum + uses, 0);
  return count(names.filter(passes)) / count(names);
}

/** `tsx scripts/catalogue/coverage.ts [FILE.tsv]`: names that find nothing, most used first, then a random sample. */
function printCoverage(file = NAMES_BY_USE): void {
  const names = readNameUses(file);
  const missing = names.filter(({ found }) => !found);
  const sample = names
    .filter(({ found }) => found)
    .map((name) => ({ ...name, place: Math.random() }))
    .sort((a, b) => a.place - b.place);
  const percent = (share: number) => `${(share * 100).toFixed(1)} %`;
  console.log(
    `Finding nothing: ${missing
      .slice(0, 150)
      .map(({ name, uses }) => `${name} ${uses}`)
      .join(", ")}\n`,
  );
  console.log(
    `Right? ${sample
      .slice(0, 100)
      .map(({ name, found }) => `${name} = ${found}`)
      .join("; ")}\n`,
  );
  console.log(`${percent(shareOfUses(names, ({ found }) => found !== undefined))} of all uses find an ingredient, `);
  console.log(`${percent(shareOfUses(names, ({ exact }) => exact))} by a name or alias as it stands.`);
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href) printCoverage(process.argv[2]);
