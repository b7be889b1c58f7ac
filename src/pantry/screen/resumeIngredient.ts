import type { Page } from "../../shell/pagePart";
import { resumeForm } from "../../shell/resumeForm";
import {
  isUnfinishedIngredient,
  isUnfinishedOwnIngredient,
  UNFINISHED_INGREDIENT,
  UNFINISHED_OWN_INGREDIENT,
} from "../unfinishedIngredient";

/** An ingredient that was being typed when the browser ended comes back with the app. */
export default function resumeIngredient(page: Page): undefined {
  resumeForm(page, UNFINISHED_INGREDIENT, isUnfinishedIngredient, (ingredient) =>
    page.actions.openPantry?.({ unfinished: { ingredient } }),
  );
  resumeForm(page, UNFINISHED_OWN_INGREDIENT, isUnfinishedOwnIngredient, (ownIngredient) =>
    page.actions.openPantry?.({ unfinished: { ownIngredient } }),
  );
}
