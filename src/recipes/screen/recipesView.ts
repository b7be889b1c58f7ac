import type { Planner } from "../../plans/screen/usePlanner";

/** What the library shows: all books, one of them, its names as fields, or the fields for a new one. */
export type LibraryView =
  { readonly view: "list" | "create-book" } | { readonly view: "book" | "edit-book"; readonly bookId: string };

/** What somebody has opened in place of the recipes. */
export type RecipesPanel =
  /** The ways of adding a recipe. Asked for by another screen, they lead back there. */
  | { readonly kind: "add"; readonly isAsked: boolean }
  /** What the household doesn't eat. */
  | { readonly kind: "exclusions" }
  | { readonly kind: "library"; readonly shown: LibraryView };

/** What the Recipes screen shows below its title. */
export type RecipesView =
  /** The recipes of a book. */
  | { readonly kind: "list" }
  /** The same, to choose from for a plan. */
  | { readonly kind: "choice" }
  /** A plan, a form for one, or the diary of all. */
  | { readonly kind: "plan" }
  | RecipesPanel;

export function findRecipesView(
  { mode, view }: Pick<Planner, "mode" | "view">,
  panel: RecipesPanel | undefined,
): RecipesView {
  if (mode === "recipes") return panel ?? { kind: "list" };
  if (view !== "workspace") return { kind: "plan" };
  // Another book may hold the dish for a plan. The other panels are about the recipes alone.
  return panel?.kind === "library" ? panel : { kind: "choice" };
}
