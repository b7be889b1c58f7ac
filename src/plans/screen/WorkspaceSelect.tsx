import { PLAN_WORDS } from "./planTexts";
import type { RecipeWorkspaceMode } from "./usePlanner";

const WORKSPACES: readonly (readonly [RecipeWorkspaceMode, string])[] = [
  ["recipes", "Recipes"],
  ["occasion", PLAN_WORDS.occasion.title],
  ["meal-plan", PLAN_WORDS["meal-plan"].title],
];

type WorkspaceSelectProps = { mode: RecipeWorkspaceMode; onChange: (mode: RecipeWorkspaceMode) => void };

/** The title of the screen of recipes, which leads to what is planned with them. */
export function WorkspaceSelect({ mode, onChange }: WorkspaceSelectProps) {
  return (
    <select
      aria-label="Recipe workspace"
      value={mode}
      onChange={(event) => onChange(WORKSPACES[event.target.selectedIndex]![0])}
    >
      {WORKSPACES.map(([value, title]) => (
        <option key={value} value={value}>
          {title}
        </option>
      ))}
    </select>
  );
}
