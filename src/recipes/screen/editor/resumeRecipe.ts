import type { Page } from "../../../shell/pagePart";
import { resumeForm } from "../../../shell/resumeForm";
import { isUnfinishedRecipe, UNFINISHED_RECIPE } from "./unfinishedRecipe";

/** A recipe that was being typed when the browser ended comes back with the app. */
export default function resumeRecipe(page: Page): undefined {
  resumeForm(page, UNFINISHED_RECIPE, isUnfinishedRecipe, (unfinished) => page.actions.openRecipes?.({ unfinished }));
}
