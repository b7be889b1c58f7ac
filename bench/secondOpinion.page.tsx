import { useState } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { ReviewForm } from "../src/import/screen/ReviewForm";
import { recipeOf } from "../src/recipes/testing";
import { MobileAppShell } from "../src/shell/ui";
import styles from "../src/shell/ui/styles/kit.css?inline";
import { nextPaint } from "./spans";
import { timeKeys, type } from "./typing";

const ROWS = 180;
const ANSWER = JSON.stringify({
  recipe_name: "Stew",
  yield_text: null,
  prep_minutes: 10,
  cook_minutes: 20,
  total_minutes: 30,
  servings: 4,
  ingredient_sections: [{ heading: null, lines: Array.from({ length: ROWS }, (_, at) => `${at + 1} onions`) }],
  instruction_groups: [{ heading: null, steps: ["Stir."] }],
  notes: [],
});

/** How much longer a key in the review takes once a second opinion of 180 ingredients stands in it. */
export async function compareKeys(): Promise<number> {
  document.head.append(Object.assign(document.createElement("style"), { textContent: styles }));
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  flushSync(() =>
    root.render(
      <MobileAppShell>
        <Review />
      </MobileAppShell>,
    ),
  );
  const without = await timeSettledKeys();
  press("Use an AI website manually");
  type(document.querySelector<HTMLTextAreaElement>(".pv-manual-answer textarea")!, ANSWER);
  press("Add pasted answer");
  while (document.querySelectorAll(".pv-compared").length < ROWS) await nextPaint();
  press("Close");
  return (await timeSettledKeys()) / without;
}

/** The engine takes some hundred keys to compile the form anew after something was added to it. */
async function timeSettledKeys(): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < 6; round += 1) times.push(await timeKeys(".pv-named-picture input"));
  return Math.min(...times);
}

const signIn = async () => {};

function Review() {
  const [original] = useState(() => ({ ...recipeOf(["2 onions", "salt"]), sourceType: "document" as const }));
  const [recipe, setRecipe] = useState(original);
  return (
    <ReviewForm
      original={original}
      recipe={recipe}
      status=""
      isBasic={false}
      isFirstRecipe={false}
      edit={setRecipe as never}
      say={() => {}}
      onSignIn={signIn}
    />
  );
}

function press(name: string): void {
  const button = [...document.querySelectorAll("button")].find(({ textContent }) => textContent?.trim() === name);
  flushSync(() => button!.click());
}
