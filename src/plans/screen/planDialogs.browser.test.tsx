import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { render } from "../../testing/render";
import { addRecipeToOccasion, removeRecipeFromOccasion } from "../itemEditing";
import { createRecipeOccasion } from "../planEditing";
import { PlanDialogs } from "./PlanDialogs";

test.each(["servings", "notes"] as const)(
  "the %s of a recipe that left the plan meanwhile aren't said to be saved",
  async (kind) => {
    const { occasion } = createRecipeOccasion(`Party with ${kind}`, { kind: "occasion" });
    const { occasions } = addRecipeToOccasion({ occasionId: occasion!.id, recipe: { id: "soup", title: "Soup" } });
    const plan = occasions.find(({ id }) => id === occasion!.id);
    const [item] = plan!.items;
    const nothing = () => {};
    const onClose = () => expect.unreachable();
    render(
      <PlanDialogs
        layer={{ kind, item: item! }}
        plans={occasions}
        plan={plan}
        onClose={onClose}
        onPlanDeleted={nothing}
        onRecipeRemoved={nothing}
        say={nothing}
      />,
    );
    removeRecipeFromOccasion({ occasionId: plan!.id, occasionItemId: item!.id });
    await page.getByRole("button", { name: "Save" }).click();
    await expect.element(page.getByRole("alert")).toHaveTextContent("This recipe is no longer in the plan.");
  },
);
