import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { FOOD_SOURCES } from "../../src/catalogue/data/foodSources";
import { ROOT } from "../steps";
import { checkCatalogue, formatProblems } from "./checks";
import { giveIds } from "./giveIds";

// What to run after every change of the catalogue: gives new ingredients their numbers and tells what is wrong.
const sources = giveIds(FOOD_SOURCES);
for (const [index, { file, text }] of sources.entries()) {
  if (text !== FOOD_SOURCES[index]?.text) writeFileSync(join(ROOT, file), `export default \`${text}\`;\n`);
}

const problems = checkCatalogue(sources);
console.log(problems.length === 0 ? "The catalogue is in order." : formatProblems(problems));
process.exitCode = problems.length === 0 ? 0 : 1;
