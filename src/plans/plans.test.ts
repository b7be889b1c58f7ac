/*
 * Runs the planning functions against a device store that is installed afresh for each test. Plans
 * get into the store either through the editing functions or as raw JSON through `keep`, which
 * bypasses the checks of those functions. Tests then look at the returned status, at what
 * `readRecipeOccasions` gives back, or at the stored text itself where it matters that nothing was
 * written. The helpers share the one `store` variable, so they work only inside a test, once the
 * setup before it has run.
 */
import fc from "fast-check";
import { beforeEach, expect, test } from "vitest";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { readRecipeWorkspacePreferences, setPlanLoaded } from "./diaryPreferences";
import {
  addOccasionIngredient,
  addRecipeToOccasion,
  removeOccasionIngredient,
  removeRecipeFromOccasion,
  updateOccasionIngredient,
} from "./itemEditing";
import { addMealPlanMeal, deleteMealPlanMeal, updateMealPlanMeal, updateMealPlanMealtime } from "./mealEditing";
import { getOrderedMealtimes, listTypedMealtimes } from "./mealtimes";
import { normalizeRecipeOccasion } from "./normalPlan";
import { formatMealDateLabel, formatPlanDateLabel, formatWeekday, listPlanDays } from "./planDates";
import {
  createRecipeOccasion,
  deleteRecipeOccasion,
  readPlanDetails,
  renameRecipeOccasion,
  updateMealPlanDetails,
  updateRecipeOccasionDates,
  updateRecipeOccasionExclusions,
} from "./planEditing";
import { isValidPlanDate, readPlanningSources } from "./planGuards";
import { markPlanningRecipeFulfilled } from "./planLinks";
import type { RecipeOccasion } from "./planRecords";
import { readRecipeOccasions } from "./recipeOccasions";
import { isValidRecipeOccasion } from "./validPlan";

let store: Storage;
// The helpers below look up `store` when they are called, so replacing it here is enough to give
// each test its own plans.
beforeEach(() => {
  store = installDeviceStore();
});

const stored = () => store.getItem(STORAGE_KEYS.recipeOccasions);
/**
 * Replaces the whole list. No editing function would store a damaged or half-dated plan, so tests
 * that need one put it here directly.
 */
const keep = (...plans: readonly object[]) => store.setItem(STORAGE_KEYS.recipeOccasions, JSON.stringify(plans));
const soup = { id: "soup", title: "Soup", servings: 4 };
/**
 * Serves both as a request to add an ingredient and, with an `id` and `addedAt`, as a stored
 * ingredient item.
 */
const fruit = { ingredientId: "ING-000001", ingredientName: "Apple", quantity: 2, unit: "each" };

function createMealPlan(
  startDate = "2026-03-01",
  endDate = "2026-03-07",
  mealtimes = ["Breakfast", "Lunch", "Dinner"],
) {
  // The cast takes it that creation succeeds, and the status is not looked at. Pass only names,
  // dates and mealtimes that `createRecipeOccasion` accepts, or a later line fails for want of a
  // plan.
  const { occasion } = createRecipeOccasion("Week", { kind: "meal-plan", startDate, endDate, mealtimes }) as {
    occasion: RecipeOccasion;
  };
  return occasion;
}

/**
 * Reads anew at each call, because a change makes a new plan object and one held from before still
 * shows the old state.
 */
const current = (id: string) => readRecipeOccasions().find((plan) => plan.id === id)!;
/**
 * Matches the name exactly, case included, and throws if there is no such meal.
 */
const mealOf = (plan: RecipeOccasion, date: string, name: string) =>
  plan.meals!.find((meal) => meal.date === date && meal.name === name)!.id;

test("while one stored plan is damaged, the others show and change, and it stays as it is", () => {
  const plan = (id: string) => ({ id, name: id, items: [] });
  // One row lacks a name and the other has a text where its items belong. They stand between good
  // rows, so that losing or moving them would show.
  const damaged = [
    { id: "b", items: [] },
    { ...plan("d"), items: "?" },
  ];
  keep(plan("a"), ...damaged, plan("c"));
  expect(readRecipeOccasions().map(({ id }) => id)).toEqual(["a", "c"]);
  renameRecipeOccasion({ occasionId: "a", name: "New" });
  deleteRecipeOccasion("c");
  // The damaged rows must come back as they were, in their order, though a rename and a deletion
  // have both rewritten the list around them. `objectContaining` allows for further members on the
  // changed plan.
  expect(JSON.parse(stored()!)).toEqual([expect.objectContaining({ id: "a", name: "New" }), ...damaged]);

  // Here the whole value is no list, rather than one row being bad. Reading gives no plans, but a
  // change must throw: writing a list with the new plan would destroy the text that is there.
  store.setItem(STORAGE_KEYS.recipeOccasions, "{}");
  expect(readRecipeOccasions()).toEqual([]);
  expect(() => createRecipeOccasion("New")).toThrow("Stored planning data needs recovery");
  expect(stored()).toBe("{}");
});

test("what was a valid plan still is one as its readers know it", () => {
  // Three dates are few enough that ends before starts, and meals outside the range, come up
  // often.
  const date = fc.constantFrom("2026-01-01", "2026-01-05", "2026-02-10");
  // Meals and items draw from the same three ids, so some items point to a meal that exists and
  // others to one that doesn't.
  const mealId = fc.constantFrom("m1", "m2", "m3");
  const maybe = <T>(value: fc.Arbitrary<T>) => fc.option(value, { nil: undefined });
  const plans = fc.record({
    id: fc.constant("plan"),
    name: fc.constantFrom("Week", " Two   words "),
    kind: maybe(fc.constantFrom("occasion", "meal-plan")),
    date: maybe(date),
    startDate: maybe(date),
    endDate: maybe(date),
    meals: maybe(
      fc.uniqueArray(fc.record({ id: mealId, date, name: fc.constantFrom("Lunch", " lunch", "Supper") }), {
        // Only ids are unique. Two meals may still share a day and differ in name by no more than
        // case and spaces, as "Lunch" and " lunch" do.
        selector: ({ id }) => id,
      }),
    ),
    items: fc.uniqueArray(
      fc.record({
        id: fc.constantFrom("r1", "r2"),
        recipeId: fc.constant("soup"),
        recipeTitle: fc.constant(""),
        servings: maybe(fc.constantFrom(2, "2")),
        mealId: maybe(mealId),
      }),
      { selector: ({ id }) => id },
    ),
    ingredientItems: maybe(
      fc.uniqueArray(
        fc.record({
          id: fc.constantFrom("i1", "i2"),
          ingredientId: fc.constant("ING-000001"),
          ingredientName: fc.constant("Apple"),
          quantity: fc.constant(1),
          unit: fc.constantFrom("each", "g"),
          addedAt: fc.constant("2026"),
          mealId: maybe(mealId),
          mealDate: maybe(date),
          mealName: maybe(fc.constant("Lunch")),
        }),
        { selector: ({ id }) => id },
      ),
    ),
  });
  let validCount = 0;
  fc.assert(
    fc.property(plans, (made) => {
      // The round trip drops members that are undefined, so the plan has the shape it would have
      // when read from storage.
      const plan = JSON.parse(JSON.stringify(made));
      // Returning early passes the run, which is why valid plans are counted and the count is
      // checked at the end.
      if (!isValidRecipeOccasion(plan)) return;
      validCount += 1;
      const normal = normalizeRecipeOccasion(plan)!;
      // A valid plan must stay valid, a second pass must change nothing, and no planned recipe or
      // ingredient may vanish on the way.
      expect(normal).toSatisfy(isValidRecipeOccasion);
      expect(normalizeRecipeOccasion(normal)).toEqual(normal);
      expect(normal.items).toHaveLength(plan.items.length);
      expect(normal.ingredientItems ?? []).toHaveLength(plan.ingredientItems?.length ?? 0);
    }),
    { numRuns: 3000 },
  );
  // Without this floor the property would pass even if the generator made no valid plan at all.
  expect(validCount).toBeGreaterThan(100);
});

test("older plans read as today's, with lost meals restored", () => {
  const base = { id: "plan", name: "Old", items: [] };
  // A single `date` becomes a range of one day.
  expect(normalizeRecipeOccasion({ ...base, date: "2026-12-24" })).toMatchObject({
    startDate: "2026-12-24",
    endDate: "2026-12-24",
  });
  // The item names its meal by id, date and name, while the plan lists no meals. That is enough to
  // rebuild the meal, and the end moves from January 2 to January 5 so that the range covers it.
  const item = { ...fruit, id: "i", addedAt: "x", mealId: "lost", mealDate: "2027-01-05", mealName: "Lunch" };
  const range = { kind: "meal-plan", startDate: "2027-01-01", endDate: "2027-01-02", meals: [] };
  expect(normalizeRecipeOccasion({ ...base, ...range, ingredientItems: [item] })).toMatchObject({
    endDate: "2027-01-05",
    meals: [{ id: "lost", date: "2027-01-05", name: "Lunch" }],
  });
  // Brunch is in the order and has a meal, but is missing from `mealtimes`. It must still get its
  // column, in the place that the order gives it.
  const columns = {
    mealtimes: ["Lunch"],
    mealtimeOrder: ["Brunch"],
    meals: [{ id: "m", date: "2027-01-01", name: "Brunch" }],
  };
  expect(getOrderedMealtimes(normalizeRecipeOccasion({ ...base, ...range, ...columns })!)).toEqual(["Brunch", "Lunch"]);
});

test.each<[string, object, boolean]>([
  ["numbers as texts", { items: [{ id: "i", recipeId: "r", recipeTitle: "", servings: "2" }] }, true],
  ["no servings at all", { items: [{ id: "i", recipeId: "r", recipeTitle: "", servings: 0 }] }, false],
  ["one mealtime twice", { kind: "meal-plan", meals: [], mealtimes: ["Lunch", " lunch"] }, false],
  ["no mealtimes yet", { kind: "meal-plan", meals: [], mealtimes: [] }, true],
  [
    "a use that no stock change recorded",
    { ingredientItems: [{ ...fruit, id: "i", addedAt: "x", consumedAt: "2026-01-01" }] },
    false,
  ],
  ["a length", { ingredientItems: [{ ...fruit, id: "i", addedAt: "x", unit: "cm" }] }, false],
  ["a day that doesn't exist", { startDate: "2023-02-29" }, false],
  ["an end before the start", { startDate: "2026-02-02", endDate: "2026-02-01" }, false],
  ["a link without a time", { shoppingLink: { active: true } }, false],
])("a plan with %s", (_, members, isValid) => {
  // `members` is spread last, so a row that brings its own `items` replaces the empty list.
  expect(isValidRecipeOccasion({ id: "plan", name: "Plan", items: [], ...members })).toBe(isValid);
});

test("several mealtimes may stand in one field, and an empty one has no name", () => {
  // The comma after "dinner" adds no entry, while the field holding just a space stays as an empty
  // name.
  expect(listTypedMealtimes(["Breakfast", "Lunch,  late  dinner,", " "])).toEqual([
    "Breakfast",
    "Lunch",
    "late dinner",
    "",
  ]);
});

test("a shopping row names each need once, whatever its case", () => {
  const source = { kind: "ingredient", occasionId: "p", occasionName: "P", occasionItemId: "i", ingredientId: "a" };
  const need = { ...source, ingredientName: "Apple", neededQuantity: 1, neededUnit: "g" };
  expect(readPlanningSources([need])).toEqual([need]);
  // "g" and "G" are the same unit here, so the second need is dropped as a repeat.
  expect(readPlanningSources([need, { ...need, neededUnit: "G" }])).toHaveLength(1);
  // A need with the wrong members for its kind makes the answer undefined, not an empty list.
  expect(readPlanningSources([{ ...need, kind: "recipe" }])).toBeUndefined();
  // 2024 is a leap year, there is no month 13, and month and day need two digits. The year 0099 is
  // a case of its own, since `Date.UTC` reads a plain 99 as 1999.
  expect(["2024-02-29", "2026-13-01", "0099-01-01", "2026-1-1"].map(isValidPlanDate)).toEqual([
    true,
    false,
    true,
    false,
  ]);
});

// Both ends count as days: January 1, 2024 to December 30, 2025 is 366 + 364 = 730 days and passes
// for a meal plan, while one day more is refused. The last row has no kind and spans almost six
// years, so that limit doesn't bind it.
test.each<[status: string, name: string, plan: Parameters<typeof createRecipeOccasion>[1]]>([
  ["empty", "  ", {}],
  ["duplicate", "GRAN’S  birthday", {}],
  ["invalid-date", "New", { startDate: "" }],
  ["invalid-range", "New", { startDate: "2026-01-02", endDate: "2026-01-01" }],
  ["invalid-meals", "New", { kind: "meal-plan", mealtimes: ["Lunch", " lunch "] }],
  ["invalid-meals", "New", { kind: "meal-plan", mealtimes: [] }],
  ["invalid-date", "New", { kind: "meal-plan", mealtimes: ["Lunch"], startDate: "2026-01-01" }],
  [
    "range-too-long",
    "New",
    { kind: "meal-plan", mealtimes: ["Lunch"], startDate: "2024-01-01", endDate: "2025-12-31" },
  ],
  ["created", "New", { kind: "meal-plan", mealtimes: ["Lunch"], startDate: "2024-01-01", endDate: "2025-12-30" }],
  ["created", "New", { startDate: "2024-01-01", endDate: "2029-12-30" }],
])("a new plan is %s: %s %o", (status, name, plan) => {
  // Stored with its outer spaces trimmed and inner runs made one. The "duplicate" row differs from
  // it in case and spacing alone.
  createRecipeOccasion(" Gran’s   birthday ", { kind: "meal-plan" });
  expect(createRecipeOccasion(name, plan).status).toBe(status);
  // Plans are read by name, so this one comes before "New" in the rows that create a second.
  expect(readRecipeOccasions()[0]?.name).toBe("Gran’s birthday");
  expect(readRecipeOccasions()).toHaveLength(status === "created" ? 2 : 1);
});

test("a new meal plan has a meal for every day and mealtime", () => {
  const plan = createMealPlan("2026-01-30", "2026-02-01", ["Breakfast", " Late  dinner"]);
  // The range crosses the end of a month: three days with two mealtimes give six meals, day by day
  // and in the order of the mealtimes within each.
  expect(plan.meals!.map(({ date, name }) => `${date} ${name}`)).toEqual(
    ["2026-01-30", "2026-01-31", "2026-02-01"].flatMap((date) => [`${date} Breakfast`, `${date} Late dinner`]),
  );
});

test("a meal plan that moves keeps the meals of the days that stay, and no filled one is lost", () => {
  const plan = createMealPlan();
  const move = { occasionId: plan.id, name: "Week", startDate: "2026-03-05", endDate: "2026-03-10" };
  // March 2 falls outside the new range, so this meal would go with the move.
  const mealId = mealOf(plan, "2026-03-02", "Lunch");
  addOccasionIngredient({ occasionId: plan.id, ...fruit, mealId });
  expect(updateMealPlanDetails(move).status).toBe("meals-outside-range");
  // The same move is tried again once the meal is empty, which shows that its contents alone had
  // stood in the way.
  removeOccasionIngredient({ occasionId: plan.id, occasionItemId: current(plan.id).ingredientItems![0]!.id });
  expect(updateMealPlanDetails(move).status).toBe("updated");
  const { meals = [], startDate, endDate } = current(plan.id);
  // March 5 to 10 is six days of three mealtimes, hence 18 meals.
  expect([startDate, endDate, meals.length]).toEqual(["2026-03-05", "2026-03-10", 18]);
  // The first nine are those of March 5 to 7. The comparison includes their ids, which planned
  // items use to point to their meal.
  expect(meals.slice(0, 9)).toEqual(plan.meals!.filter(({ date }) => date >= "2026-03-05"));
  // Without dates the request is refused, because a meal plan can't give up its range.
  expect(updateRecipeOccasionDates({ occasionId: plan.id }).status).toBe("invalid-date");
});

test("older meal plans keep their fixed mealtimes when their dates or mealtimes change", () => {
  // `mealNames` is the older form of what `mealtimes` holds in the other tests.
  const request = {
    kind: "meal-plan",
    startDate: "2026-03-01",
    endDate: "2026-03-02",
    mealNames: ["Supper", "Lunch"],
  } as const;
  const { occasion } = createRecipeOccasion("Old", request) as { occasion: RecipeOccasion };
  addRecipeToOccasion({ occasionId: occasion.id, recipe: soup, mealId: mealOf(occasion, "2026-03-01", "Supper") });
  // Supper is no longer asked for. The one on March 1 holds the soup and stays, the empty one on
  // March 2 goes, and Breakfast is added on both days.
  updateRecipeOccasionDates({ occasionId: occasion.id, ...request, mealNames: ["Lunch", "Breakfast"] });
  const { meals, mealNames } = current(occasion.id);
  // The names come back in their fixed order, not in the order of the request. The meals below are
  // not re-sorted: the kept ones stand first and the new ones follow.
  expect(mealNames).toEqual(["Breakfast", "Lunch"]);
  expect(meals!.map(({ date, name }) => `${date.slice(-2)} ${name}`)).toEqual([
    "01 Lunch",
    "01 Supper",
    "02 Lunch",
    "01 Breakfast",
    "02 Breakfast",
  ]);
});

test("a column goes where it is asked to, and the plan remembers no order that follows by itself", () => {
  const { id: occasionId } = createMealPlan();
  // Gives the status, the columns as shown, and the stored order. The last is undefined as long as
  // the columns follow from the mealtimes alone.
  const change = (change: Parameters<typeof updateMealPlanMealtime>[0]["change"]) => {
    const { status } = updateMealPlanMealtime({ occasionId, change });
    const plan = current(occasionId);
    return [status, getOrderedMealtimes(plan).join(" "), plan.mealtimeOrder];
  };
  // A null `afterMealtime` means before all the others.
  expect(change({ kind: "add", name: "Snack", afterMealtime: null })).toEqual([
    "updated",
    "Snack Breakfast Lunch Dinner",
    undefined,
  ]);
  // "snack" finds "Snack", and its new meals are empty, so the column may go.
  expect(change({ kind: "remove", name: "snack" })).toEqual(["updated", "Breakfast Lunch Dinner", undefined]);
  expect(change({ kind: "add", name: "Snack", afterMealtime: "Lunch" })).toEqual([
    "updated",
    "Breakfast Lunch Snack Dinner",
    undefined,
  ]);
  // The new column has a meal on each of the plan's seven days.
  expect(current(occasionId).meals!.filter(({ name }) => name === "Snack")).toHaveLength(7);
  expect(change({ kind: "add", name: "lunch" })[0]).toBe("duplicate");
  expect(change({ kind: "add", name: "Tea", afterMealtime: "Gone" })[0]).toBe("missing-mealtime");
  // A mealtime may take its own name in another case. That is not a duplicate, as nothing else
  // bears the name.
  expect(change({ kind: "rename", previousName: "dinner", name: "DINNER" })[1]).toBe("Breakfast Lunch Snack DINNER");
  expect(change({ kind: "rename", previousName: "Dinner", name: "Lunch" })[0]).toBe("duplicate");
  const mealId = mealOf(current(occasionId), "2026-03-03", "Lunch");
  addOccasionIngredient({ occasionId, ...fruit, mealId });
  // One ingredient on one day is enough to keep the whole column from being removed, though it can
  // still be renamed.
  expect(change({ kind: "remove", name: "Lunch" })[0]).toBe("not-empty");
  expect(change({ kind: "rename", previousName: "Lunch", name: "Noon" })[1]).toBe("Breakfast Noon Snack DINNER");
  // The item keeps a copy of its meal's name, which has to follow the rename while the meal's id
  // stays.
  expect(current(occasionId).ingredientItems![0]).toMatchObject({ mealId, mealName: "Noon" });
  // A column that one meal alone makes comes last, until it has a place of its own.
  addMealPlanMeal({ occasionId, date: "2026-03-02", name: "Brunch" });
  // Tea is to stand after Brunch, which would otherwise come behind all mealtimes. That can't be
  // derived, so the full order is stored.
  expect(change({ kind: "add", name: "Tea", afterMealtime: "Brunch" })).toEqual([
    "updated",
    "Breakfast Noon Snack DINNER Brunch Tea",
    ["Breakfast", "Noon", "Snack", "DINNER", "Brunch", "Tea"],
  ]);
});

test("single meals have a name of their own on their day, and go only while they are empty", () => {
  const { id: occasionId } = createMealPlan();
  const add = (date: string, name: string) => addMealPlanMeal({ occasionId, date, name }).status;
  // Lunch is taken on that day whatever its case, and March 8 is the day after the plan ends.
  expect([
    add("2026-03-01", "LUNCH"),
    add("2026-03-08", "Tea"),
    add("2026-03-01", " "),
    add("2026-03-01", "Tea"),
  ]).toEqual(["duplicate", "invalid-date", "empty", "added"]);
  const mealId = mealOf(current(occasionId), "2026-03-01", "Tea");
  // A rename is held to the same rule as a new meal: Dinner already stands on March 1.
  expect(updateMealPlanMeal({ occasionId, mealId, name: "Dinner" }).status).toBe("duplicate");
  addRecipeToOccasion({ occasionId, recipe: soup, mealId });
  expect(deleteMealPlanMeal({ occasionId, mealId }).status).toBe("not-empty");
});

test("a recipe is planned once for a meal, for as many as it serves or else for one", () => {
  const plan = createMealPlan();
  const [lunch, dinner] = ["Lunch", "Dinner"].map((name) => mealOf(plan, "2026-03-01", name));
  const { occasion: party } = createRecipeOccasion("Party") as { occasion: RecipeOccasion };
  // Passing `{}` as the recipe leaves out its servings, while id and title are always filled in,
  // so that each call plans the same recipe.
  const add = (occasionId: string, mealId?: string, servings?: number, recipe: Partial<typeof soup> = soup) =>
    addRecipeToOccasion({ occasionId, recipe: { ...recipe, id: "soup", title: "Soup" }, mealId, servings }).status;
  // Dinner is asked for twice. The second call finds the soup there and updates it instead of
  // adding another.
  expect([add(plan.id, lunch), add(plan.id, dinner, 2.5), add(plan.id, dinner, 0), add(plan.id, "gone")]).toEqual([
    "added",
    "added",
    "updated",
    "missing-meal",
  ]);
  expect([add(party.id, undefined, Number.NaN, {}), add(party.id, undefined, 12)]).toEqual(["added", "updated"]);
  // Lunch named no servings and dinner's last request was for 0, so both take the recipe's own 4.
  expect(current(plan.id).items.map(({ servings }) => servings)).toEqual([4, 4]);
  expect(current(party.id).items.map(({ servings }) => servings)).toEqual([12]);
});

test("two plans that devices have named alike before they met can each be changed", () => {
  const plan = createMealPlan();
  // Creation would refuse a second "Week", so the pair is stored directly.
  keep(plan, { ...plan, id: "other" });
  const dates = { startDate: "2026-03-01", endDate: "2026-03-09" };
  const change = (name: string) => updateMealPlanDetails({ occasionId: "other", name, ...dates }).status;
  // A plan may keep the very name it has, even if another bears it too. "WEEK" is a change of
  // name, and is then checked against the other plan.
  expect([change("Week"), change("WEEK")]).toEqual(["updated", "duplicate"]);
});

test("an ingredient needs a meal, an amount and a unit that plans measure by", () => {
  const plan = createMealPlan();
  const mealId = mealOf(plan, "2026-03-01", "Lunch");
  // `change` comes last, so each call spoils one member of a request that is otherwise good.
  const add = (change: object) => addOccasionIngredient({ occasionId: plan.id, ...fruit, mealId, ...change }).status;
  expect(add({ mealId: undefined })).toBe("missing-meal");
  expect(add({ unit: "cm" })).toBe("invalid-unit");
  expect(add({ quantity: 0 })).toBe("invalid-quantity");
  expect(add({ ingredientName: " " })).toBe("invalid-ingredient");
  // The same ingredient for the same meal is refused even with another quantity; amounts are not
  // added up.
  expect([add({}), add({ quantity: 5 })]).toEqual(["added", "duplicate"]);
  const [item] = current(plan.id).ingredientItems!;
  // Marks the ingredient as used directly in storage. Both members are needed, as a use without
  // its operation makes the plan invalid.
  keep({
    ...current(plan.id),
    ingredientItems: [{ ...item, consumedAt: "2026-03-01", consumptionOperationId: "use" }],
  });
  const edit = { occasionId: plan.id, occasionItemId: item!.id, quantity: 1, unit: "each" };
  // What was used can't be edited any more, but it can be taken off the plan.
  expect(updateOccasionIngredient(edit).status).toBe("already-consumed");
  expect(removeOccasionIngredient(edit).status).toBe("removed");
});

test("a form saves what was changed in it, and is refused only where somebody else changed the same", () => {
  const plan = createMealPlan();
  // Taken once and not renewed, like a form that stays open while the plan changes behind it.
  const madeFrom = readPlanDetails(plan);
  // Members that `edit` leaves out are equal to those in `madeFrom`, which marks them as
  // untouched.
  const save = (edit: object) => updateMealPlanDetails({ occasionId: plan.id, ...madeFrom, ...edit, madeFrom }).status;
  addRecipeToOccasion({ occasionId: plan.id, recipe: soup, mealId: plan.meals![0]!.id });
  // The function gets the ids as stored at that moment, so the second call adds to the first.
  const exclude = (id: string) =>
    updateRecipeOccasionExclusions({ occasionId: plan.id, excludedIngredientIds: (ids) => [...ids, id] });
  exclude("nuts");
  exclude("eggs");
  // The form began with no exclusions and adds milk. That addition is merged with nuts and eggs,
  // which were stored meanwhile.
  expect(save({ name: "Ours", excludedIngredientIds: ["milk"] })).toBe("updated");
  expect(current(plan.id)).toMatchObject({ name: "Ours", items: [{ recipeId: soup.id }] });
  expect([...current(plan.id).excludedIngredientIds!].sort()).toEqual(["eggs", "milk", "nuts"]);
  // The name is now "Ours", but this form started from "Week" and wants "Mine". Both sides changed
  // the same member, so it is refused.
  expect(save({ name: "Mine" })).toBe("stale");
  // This form still carries "Week" as its name, but unedited, so the stored "Ours" must survive.
  expect(save({ excludedIngredientIds: ["milk", "soya"] })).toBe("updated");
  expect(current(plan.id).name).toBe("Ours");
});

test("a meal plan without dates takes those of its form, which shows today's for them", () => {
  keep({ id: "week", name: "Week", kind: "meal-plan", items: [], meals: [] });
  // The dates are in the form though the stored plan has none. A fixed day stands for today, to
  // keep the test independent of the clock.
  const madeFrom = { name: "Week", startDate: "2026-03-01", endDate: "2026-03-01", excludedIngredientIds: [] };
  const save = (edit: object) => updateMealPlanDetails({ occasionId: "week", ...madeFrom, ...edit, madeFrom }).status;
  // Only the name was edited, yet the form's dates are stored with it.
  expect(save({ name: "Ours" })).toBe("updated");
  expect(current("week")).toMatchObject({ name: "Ours", startDate: "2026-03-01" });
  keep({ id: "week", name: "Week", kind: "meal-plan", items: [], meals: [] });
  // The stored plan again lacks dates, unlike `madeFrom`. That difference must not count as
  // somebody else's change.
  expect(save({ endDate: "2026-03-07" })).toBe("updated");
});

test("every change moves the plan's time on", () => {
  // A time far ahead of the clock, as a device set wrongly might have written.
  const ahead = "2099-01-01T00:00:00.000Z";
  keep({ id: "a", name: "Party", items: [], createdAt: ahead, updatedAt: ahead });
  const add = () => addRecipeToOccasion({ occasionId: "a", recipe: soup });
  add();
  // The clock is behind the stored time, so the new time is that time plus one millisecond.
  expect(current("a").updatedAt).toBe("2099-01-01T00:00:00.001Z");
  const exclude = (excludedIngredientIds: string[]) =>
    updateRecipeOccasionExclusions({ occasionId: "a", excludedIngredientIds });
  // Spaces are trimmed and repeats and empty ids dropped, which leaves "x" alone.
  exclude([" x ", "x", ""]);
  const before = stored();
  expect(exclude(["x"]).status).toBe("updated");
  // Asking for the same "x" again succeeds without a write; otherwise the text would differ by its
  // time of change.
  expect(stored()).toBe(before);
});

test("a change of one plan leaves the others, and its other meals, the very objects they were", () => {
  const { id: occasionId } = createMealPlan();
  createRecipeOccasion("Party");
  const [party, week] = readRecipeOccasions();
  // With three mealtimes a day, index 3 is the first meal of the second day.
  addRecipeToOccasion({ occasionId, recipe: soup, mealId: week!.meals![3]!.id });
  const after = readRecipeOccasions();
  // `toBe` compares identity, on which anything remembered by object depends. An equal copy would
  // not do.
  expect(after[0]).toBe(party);
  // The recipe is kept among the plan's items and points to the meal, so the list of meals has no
  // reason to be rebuilt.
  expect(after[1]!.meals).toBe(week!.meals);
});

// One zone is behind UTC and one ahead. Read as midnight UTC and shown in Los Angeles, June 1
// would come out as May 31.
test.each(["America/Los_Angeles", "Pacific/Auckland"])("in %s a planned day stays that day", (zone) => {
  const before = process.env.TZ;
  process.env.TZ = zone;
  expect([formatPlanDateLabel("2026-06-01"), formatMealDateLabel("2026-06-01"), formatWeekday("2026-06-01")]).toEqual([
    "Mon, Jun 1, 2026",
    "Jun 1",
    "Mon",
  ]);
  expect(listPlanDays("2026-03-28", "2026-03-30")).toEqual(["2026-03-28", "2026-03-29", "2026-03-30"]);
  process.env.TZ = before;
});

test("this device's choice of plans is its own, and a damaged one begins anew", () => {
  const key = STORAGE_KEYS.recipeWorkspacePreferences;
  // The last argument makes the plan the viewed one as well as loaded.
  setPlanLoaded("occasion", "a", true, true);
  expect(JSON.parse(store.getItem(key)!)).toEqual({
    schemaVersion: 1,
    loadedOccasionIds: ["a"],
    loadedMealPlanIds: [],
    viewedOccasionId: "a",
  });
  setPlanLoaded("occasion", "a", false);
  // Unloading the viewed plan also clears `viewedOccasionId`.
  expect(readRecipeWorkspacePreferences()).toEqual({ loadedOccasionIds: [], loadedMealPlanIds: [] });
  // The lists are well formed; the schema version alone makes this unreadable.
  const damaged = '{"schemaVersion":2,"loadedOccasionIds":["a"],"loadedMealPlanIds":[]}';
  store.setItem(key, damaged);
  expect(readRecipeWorkspacePreferences().loadedOccasionIds).toEqual([]);
  // Unlike the plans, unreadable preferences don't block a change: the next one replaces them, and
  // "a" is gone.
  setPlanLoaded("occasion", "b", true);
  expect(readRecipeWorkspacePreferences().loadedOccasionIds).toEqual(["b"]);
});

test("a plan takes no more than the household can share, and what is in it can still be cooked, used and removed", () => {
  const addedAt = "2026-01-01T00:00:00.000Z";
  const times = { createdAt: addedAt, updatedAt: addedAt };
  // Long ids and titles with accented letters make the plan large, and larger in UTF-8 bytes than
  // in characters.
  const items = Array.from({ length: 1100 }, (_, at) => ({
    id: `occasion-recipe-${String(at).padStart(36, "0")}`,
    recipeId: `recipe-${String(at).padStart(36, "0")}`,
    recipeTitle: "Crème brûlée mit Käse",
    servings: 4,
    addedAt,
  }));
  keep({ id: "a", name: "Party", items, ...times });
  const add = (id: string) =>
    addRecipeToOccasion({ occasionId: "a", recipe: { ...soup, id, title: "x".repeat(2000) } });
  const fill = () => {
    for (let at = 0; at < 100; at += 1) add(`soup-${at}`);
  };
  // Each title adds 2000 characters, so some additions fit before one is refused.
  expect(fill).toThrow("too long to keep");
  const full = current("a");
  expect(full.items.length).toBeGreaterThan(items.length);
  // These are 729 days, within the limit on days, but six meals a day make 4374 meals. Here it is
  // the size that refuses the plan.
  expect(() => createMealPlan("2026-01-01", "2027-12-30", ["1", "2", "3", "4", "5", "6"])).toThrow("too long to keep");
  // Neither refusal left anything half written.
  expect(readRecipeOccasions()).toEqual([full]);

  // Cooked to the last recipe, it is still short enough.
  const fulfilledItemIds = full.items.slice(1).map(({ id }) => id);
  // All recipes but the first are marked as cooked, so the next call adds the last id that the
  // list can take.
  keep({ ...full, shoppingLink: { active: false, updatedAt: addedAt, fulfilledItemIds } });
  markPlanningRecipeFulfilled({ occasionId: "a", occasionItemId: full.items[0]!.id });
  expect(current("a").shoppingLink?.fulfilledItemIds).toHaveLength(full.items.length);
  // Counted in UTF-8 bytes, not characters: 384 * 1024 is 393,216.
  expect(Buffer.byteLength(stored()!)).toBeLessThan(384 * 1024);
  expect(removeRecipeFromOccasion({ occasionId: "a", occasionItemId: full.items[0]!.id }).status).toBe("removed");
});
