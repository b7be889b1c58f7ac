/*
 * Runs findRecipesView over a table of planner modes, planner views and opened panels. The rows
 * fix which of them wins: in recipes mode an opened panel shows, outside it a planner view other
 * than the workspace hides the panel, and the workspace lets the library through but not the
 * exclusions.
 */
import { expect, test } from "vitest";
import type { Planner } from "../../plans/screen/usePlanner";
import { findRecipesView, type RecipesPanel } from "./recipesView";

const ADD = { kind: "add", isAsked: false } as const;
const EXCLUSIONS = { kind: "exclusions" } as const;
const LIBRARY = { kind: "library", shown: { view: "list" } } as const;

test.each<[string, Planner["mode"], Planner["view"], RecipesPanel | undefined, string]>([
  ["nothing else was opened", "recipes", "list", undefined, "list"],
  ["a recipe is to be added", "recipes", "list", ADD, "add"],
  ["the diary of plans is on show", "occasion", "list", undefined, "plan"],
  ["a plan was opened over the library", "meal-plan", "occasion", LIBRARY, "plan"],
  ["recipes are chosen for a meal", "meal-plan", "workspace", undefined, "choice"],
  ["they are looked for in another book", "meal-plan", "workspace", LIBRARY, "library"],
  ["a recipe went into a plan while the exclusions were open", "meal-plan", "workspace", EXCLUSIONS, "choice"],
])("%s", (_case, mode, view, panel, kind) => {
  // Just the kind is compared, so a row doesn't tell what else the returned view carries.
  expect(findRecipesView({ mode, view }, panel).kind).toBe(kind);
});
