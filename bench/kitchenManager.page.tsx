import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { createEmptyPantryState } from "../src/pantry/canonicalState";
import { buildPantryProfileViews } from "../src/pantry/itemViews";
import { MANAGER_TASKS } from "../src/pantry/screen/manager/managerTasks";
import StockPantryScreen from "../src/pantry/screen/manager/StockPantryScreen";
import { NO_COSTING } from "../src/prices/costing";
import { MASTER_PANTRY_ID } from "../src/storage/keys";

// What the Kitchen Manager draws of the whole catalogue.

export function countRows(): number {
  open();
  return document.querySelectorAll(".pv-work-row").length;
}

/** Every row that is drawn asks what its tick is called. */
export function countRedrawnRows(): number {
  const { tick } = MANAGER_TASKS["create-pantry"];
  let drawn = 0;
  Object.assign(tick!, {
    label(name: string) {
      drawn += 1;
      return name;
    },
  });
  open();
  drawn = 0;
  flushSync(() => document.querySelectorAll<HTMLInputElement>(".pv-work-row input")[7]!.click());
  return drawn;
}

function open(): void {
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  flushSync(() =>
    root.render(
      <StockPantryScreen
        aim={{ task: "create-pantry", pantryId: MASTER_PANTRY_ID }}
        pantryItems={[]}
        pantryProfiles={buildPantryProfileViews(createEmptyPantryState())}
        stockedIngredients={[]}
        activePantryId={MASTER_PANTRY_ID}
        dateLots={[]}
        costing={NO_COSTING}
        onCostingEnabledChange={async () => {}}
        recipe={undefined}
        onImportPrices={undefined}
        onClose={() => {}}
      />,
    ),
  );
}
