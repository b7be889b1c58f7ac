import { expect, test } from "vitest";
import { parseRecipeReadingAnswer } from "./recipeAnswer";

const ANSWER = {
  recipe_name: "Leek soup",
  yield_text: null,
  prep_minutes: 10,
  cook_minutes: null,
  total_minutes: null,
  servings: 4,
  ingredient_sections: [{ heading: "Soup", lines: ["2  leeks,\n sliced", "1 l stock"] }],
  instruction_groups: [{ heading: null, steps: ["Simmer."] }],
  notes: ["Freezes well.", " "],
};
const parse = (change: object = {}) => parseRecipeReadingAnswer(JSON.stringify({ ...ANSWER, ...change }));

test("a whole answer is taken as printed, also from a fenced block", () => {
  const { answer, fieldWarnings } = parse();
  expect(fieldWarnings).toEqual([]);
  expect(answer).toEqual({
    recipeName: "Leek soup",
    yieldText: null,
    prepMinutes: 10,
    cookMinutes: null,
    totalMinutes: null,
    servings: 4,
    ingredients: [
      { component: "Soup", sourceLine: "2 leeks, sliced" },
      { component: "Soup", sourceLine: "1 l stock" },
    ],
    instructions: [{ component: "", text: "Simmer." }],
    notes: ["Freezes well."],
  });
  expect(parseRecipeReadingAnswer(`\`\`\`JSON\n${JSON.stringify(ANSWER)}\n\`\`\``).answer).toEqual(answer);
});

test.each([
  ["nothing", " ", "empty or oversized"],
  ["too much", `"${"a".repeat(98_303)}"`, "empty or oversized"],
  ["a sentence before the fence", `Here it is:\n\`\`\`json\n${JSON.stringify(ANSWER)}\n\`\`\``, "valid JSON"],
  ["a list", "[]", "not a JSON object"],
  ["a tenth field", JSON.stringify({ ...ANSWER, source: "web" }), "missing or unsupported fields"],
  ["eight fields", JSON.stringify({ ...ANSWER, notes: undefined }), "missing or unsupported fields"],
])("%s is refused", (_, rawAnswer, message) => {
  expect(() => parseRecipeReadingAnswer(rawAnswer)).toThrow(message);
});

test("what can't be used is dropped with a word about it, and the rest is kept", () => {
  const { answer, fieldWarnings } = parse({
    recipe_name: "   ",
    yield_text: "",
    prep_minutes: 0,
    total_minutes: 100_000,
    servings: "4",
    ingredient_sections: ["2 leeks", { heading: null, lines: ["salt"], amount: 1 }, { lines: ["pepper", 7] }],
    notes: "none",
  });
  expect(answer).toMatchObject({ recipeName: null, yieldText: null, prepMinutes: null, totalMinutes: 100_000 });
  expect(answer.ingredients).toEqual([{ component: "", sourceLine: "pepper" }]);
  expect(fieldWarnings).toEqual([
    "Ingredient section 1 was malformed.",
    "Ingredient section 2 contained unsupported fields.",
    "Ingredient section 3 heading was not a string or null.",
    "Ingredient 2 in section 3 was blank or invalid.",
    "notes was not a list.",
    "recipe_name was not a string or null.",
    "prep_minutes was not a positive whole number or null.",
    "servings was not a positive whole number or null.",
  ]);
});

test("a long method printed as one paragraph stays whole, and nothing is cut without a word", () => {
  const steps = (length: number) => ({ instruction_groups: [{ heading: null, steps: ["a".repeat(length)] }] });
  expect(parse(steps(8000)).fieldWarnings).toEqual([]);
  const cut = parse(steps(8001));
  expect(cut.answer.instructions[0]?.text).toHaveLength(8000);
  expect(cut.fieldWarnings).toEqual(["Instruction 1 in group 1 was cut after 8,000 characters."]);

  const section = { heading: null, lines: Array.from({ length: 150 }, (_, index) => `${index} leeks`) };
  const long = parse({ ingredient_sections: [section, section] });
  expect(long.answer.ingredients).toHaveLength(180);
  expect(long.fieldWarnings).toEqual(["Ingredients after number 180 were left out."]);
});
