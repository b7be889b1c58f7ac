import { type PausingWork, workInTurns } from "../../base/nextTask";
import { runWhenIdle } from "../../base/whenIdle";
import { getCatalogueIndex } from "../../catalogue/identity/catalogueIndex";
import { LONG_PATTERNS } from "../../parsing/anyPattern";
import { resolveRecipeIngredientIdentity } from "../recipeIngredients";

/**
 * The first lines that are read take a hundred times as long as all others, since the browser compiles the rules for
 * them. That is done while the page is idle, so that nobody waits for it at the first recipe.
 */
export default function readAhead(): () => void {
  let callOff = () => {};
  const pause = () =>
    new Promise<void>((resolve) => {
      callOff = runWhenIdle(resolve);
    });
  void pause().then(() => workInTurns(compileRules(), pause));
  return () => callOff();
}

function* compileRules(): PausingWork<void> {
  getCatalogueIndex();
  yield;
  getCatalogueIndex().getTypos();
  for (let use = 0; use < 2; use += 1) {
    for (const pattern of LONG_PATTERNS) {
      yield;
      pattern.test("");
    }
  }
  for (const name of NAMES) {
    yield;
    resolveRecipeIngredientIdentity({ name, quantity: "", unit: "", optional: false, notes: "", originalText: name });
  }
}

/** From the plainest to those that need most rules. Some are no food: for these, all of them are tried. */
const NAMES = [
  "flour",
  "salt",
  "some oddment",
  "2 eggs",
  "another oddment",
  "200 g flour",
  "100 g oddments",
  "250 g other oddments, chopped",
  "salt and pepper, to taste",
  "2 (400 g) tins of tomatoes",
];
