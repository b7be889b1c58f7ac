import { runWhenIdle } from "../../base/whenIdle";
import type { Page, ServiceRun } from "../../shell/pagePart";
import { followToday } from "../../shell/today";
import { assertDataEpochCurrent } from "../../storage/dataEpoch";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { withStoredData } from "../../storage/withStoredData";
import { isPlanningShoppingNeeded, PLANNING_SHOPPING_KEYS, reconcilePlanningShopping } from "./planShopping";
import { planningShoppingTrouble } from "./shoppingTrouble";

const FAILED = "Automatic shopping could not update. Please try again.";

/** Keeps the shopping list in line with the plans, whatever changes meals, recipes, stock or the list, in any window. */
export default function keepShoppingPlanned(page: Page, { epoch }: ServiceRun): () => void {
  const updates = startPlanningShoppingUpdates(
    () => assertDataEpochCurrent(epoch),
    (message) => {
      if (page.kept.get(planningShoppingTrouble) !== message) page.kept.set(planningShoppingTrouble, message);
    },
  );
  // Whoever asks to try again puts the message away.
  let trouble = page.kept.get(planningShoppingTrouble);
  const unsubscribe = page.kept.subscribe(() => {
    const next = page.kept.get(planningShoppingTrouble);
    if (next === trouble) return;
    trouble = next;
    if (next === "") updates.schedule();
  });
  // Food expires at midnight.
  const forgetToday = followToday(() => updates.schedule());
  return () => {
    unsubscribe();
    forgetToday();
    updates.stop();
  };
}

/** A burst of changes makes one new plan of the list, and a list that is right writes nothing. */
function startPlanningShoppingUpdates(check: () => void, report: (trouble: string) => void) {
  let callOff: (() => void) | undefined;
  let isRunning = false;
  let isStale = false;
  let isStopped = false;

  function schedule(): void {
    if (isRunning) isStale = true;
    else if (!isStopped) callOff ??= runWhenIdle(() => void run());
  }

  async function run(): Promise<void> {
    callOff = undefined;
    isRunning = true;
    try {
      if (!isPlanningShoppingNeeded()) {
        isRunning = false;
        return report("");
      }
      const { unresolvedIngredientNames: names } = await withStoredData(() => {
        check();
        // What changes from here on comes after this plan.
        isStale = false;
        const result = reconcilePlanningShopping();
        isStale = false;
        return result;
      });
      if (!isStopped) report(names.length > 0 ? `Check the amounts for ${names.join(", ")}.` : "");
    } catch (error) {
      console.error("[Provendi] Shopping could not follow the plans.", error);
      if (!isStopped) report(FAILED);
    }
    isRunning = false;
    if (isStale) {
      isStale = false;
      schedule();
    }
  }

  const unfollow = followStoredKeys(PLANNING_SHOPPING_KEYS, schedule);
  schedule();
  return {
    schedule,
    stop() {
      isStopped = true;
      callOff?.();
      unfollow();
    },
  };
}
