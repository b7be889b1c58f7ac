import { useState } from "react";
import { messageOf } from "../../base/errors";
import {
  ConfirmationDialog,
  FormDialog,
  NumberInput,
  type Say,
  TextAreaField,
  TextField,
  useSaving,
} from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import { findUsedMeals } from "../dateChange";
import {
  removeOccasionIngredient,
  removeRecipeFromOccasion,
  updateOccasionRecipeNotes,
  updateOccasionRecipeServings,
} from "../itemEditing";
import { addMealPlanMeal, deleteMealPlanMeal, updateMealPlanMeal } from "../mealEditing";
import { formatPlanDateLabel } from "../planDates";
import { deleteRecipeOccasion } from "../planEditing";
import type { OccasionRecipeItem, RecipeOccasion } from "../planRecords";
import { MealIngredientDialog } from "./MealIngredientDialog";
import { MealtimesDialog } from "./MealtimesDialog";
import type { PlanLayer } from "./planLayers";
import { kindOf, MEAL_MESSAGES, PLAN_WORDS, RECIPE_GONE } from "./planTexts";
import { useTypedNotes } from "./useTypedNotes";

type PlanDialogsProps = {
  layer: PlanLayer | undefined;
  plans: readonly RecipeOccasion[];
  /** The plan on show. */
  plan: RecipeOccasion | undefined;
  onClose: () => void;
  onPlanDeleted: (plan: RecipeOccasion) => void;
  onRecipeRemoved: (item: OccasionRecipeItem) => void;
  say: Say;
};

/** Whatever is asked or typed over a plan. A failed save leaves it open, with the typing. */
export function PlanDialogs({ layer, plans, plan, onClose, say, ...props }: PlanDialogsProps) {
  if (layer?.kind === "delete-plan") {
    const deleted = plans.find(({ id }) => id === layer.planId);
    if (!deleted) return null;
    const { kind } = PLAN_WORDS[kindOf(deleted)];
    return (
      <Question
        title={`Delete ${kind}?`}
        message={`Delete "${deleted.name}"? Its outstanding linked shopping needs will be removed. Saved recipes, Pantry stock, completed purchases and recorded costs will be kept.`}
        confirmLabel="Delete"
        failure="This plan could not be deleted. Please try again."
        work={async () => {
          await withStoredData(() => deleteRecipeOccasion(deleted.id));
          props.onPlanDeleted(deleted);
        }}
        onClose={onClose}
      />
    );
  }
  if (!layer || !plan) return null;
  const occasionId = plan.id;
  switch (layer.kind) {
    case "mealtimes":
      return <MealtimesDialog plan={plan} onClose={onClose} />;
    case "ingredient":
      return <MealIngredientDialog {...layer} plan={plan} onClose={onClose} say={say} />;
    case "servings":
      return <PlannedRecipeServingsDialog plan={plan} item={layer.item} onClose={onClose} />;
    case "notes":
      return <PlannedRecipeNotesDialog plan={plan} item={layer.item} onClose={onClose} />;
    case "new-meal":
    case "rename-meal":
      return <MealNameDialog plan={plan} layer={layer} onClose={onClose} say={say} />;
    case "delete-meal": {
      const meal = plan.meals?.find(({ id }) => id === layer.mealId);
      const isUsed = meal && findUsedMeals(plan)(meal);
      return (
        <Question
          title="Delete meal?"
          message={
            isUsed
              ? "Remove the recipes and ingredients from this meal before deleting its slot."
              : "Delete this empty meal slot?"
          }
          confirmLabel="Delete"
          failure="This meal could not be deleted. Please try again."
          work={async () => {
            const { status } = await withStoredData(() => deleteMealPlanMeal({ occasionId, mealId: layer.mealId }));
            if (status === "deleted") say("Meal removed.");
            else if (status === "not-empty") say("Remove the recipes from this meal before deleting it.", "danger");
            else say("This meal could not be found.", "danger");
          }}
          onClose={onClose}
        />
      );
    }
    case "remove-recipe": {
      const { item } = layer;
      return (
        <Question
          title={`Remove recipe from ${PLAN_WORDS[kindOf(plan)].kind}?`}
          message={`Remove ${item.recipeTitle || "this recipe"} from ${plan.name}? The recipe stays in your recipe library.`}
          confirmLabel="Remove"
          failure="The recipe could not be removed. Please try again."
          work={async () => {
            await withStoredData(() => removeRecipeFromOccasion({ occasionId, occasionItemId: item.id }));
            props.onRecipeRemoved(item);
          }}
          onClose={onClose}
        />
      );
    }
    case "remove-ingredient": {
      const { id: occasionItemId, ingredientName } = layer.item;
      return (
        <Question
          title="Remove ingredient from meal?"
          message={`Remove ${ingredientName} from this meal? Only its outstanding linked shopping need is withdrawn. Recorded stock use and purchases are kept.`}
          confirmLabel="Remove"
          failure="The ingredient could not be removed. Please try again."
          work={() => withStoredData(() => removeOccasionIngredient({ occasionId, occasionItemId }))}
          onClose={onClose}
        />
      );
    }
  }
}

type QuestionProps = {
  title: string;
  message: string;
  confirmLabel: string;
  failure: string;
  work: () => Promise<unknown>;
  onClose: () => void;
};

function Question({ failure, work, onClose, ...question }: QuestionProps) {
  const [isSaving, save] = useSaving();
  const [error, setError] = useState("");
  return (
    <ConfirmationDialog
      {...question}
      open
      destructive
      errorMessage={error}
      confirming={isSaving}
      onCancel={onClose}
      onConfirm={() =>
        save(
          async () => {
            await work();
            onClose();
          },
          (reason) => setError(messageOf(reason, failure)),
        )
      }
    />
  );
}

type PlannedRecipeDialogProps = { plan: RecipeOccasion; item: OccasionRecipeItem; onClose: () => void };

function PlannedRecipeServingsDialog({ plan, item, onClose }: PlannedRecipeDialogProps) {
  const [servings, setServings] = useState(item.servings);
  return (
    <FormDialog
      title="Servings"
      confirmLabel="Save"
      failure="The servings could not be saved. Please try again."
      work={async () => {
        const typed = servings === item.servings ? undefined : servings;
        const edit = { occasionId: plan.id, occasionItemId: item.id, servings: typed };
        const { status } = await withStoredData(() => updateOccasionRecipeServings(edit));
        return status === "missing" ? RECIPE_GONE : undefined;
      }}
      onClose={onClose}
    >
      <p>
        This only changes {item.recipeTitle || "this recipe"} inside {plan.name}.
      </p>
      <label className="pv-field">
        <span>Servings</span>
        <NumberInput
          className="pv-input"
          autoFocus
          min={1}
          step="any"
          inputMode="decimal"
          value={servings}
          onChange={(number) => setServings(Math.max(1, Number(number) || 1))}
        />
      </label>
    </FormDialog>
  );
}

function PlannedRecipeNotesDialog({ plan, item, onClose }: PlannedRecipeDialogProps) {
  const words = PLAN_WORDS[kindOf(plan)];
  const saved = plan.items.find(({ id }) => id === item.id)?.notes;
  const notes = useTypedNotes(saved ?? "");
  return (
    <FormDialog
      title={words.notes}
      confirmLabel="Save"
      failure="The notes could not be saved. Please try again."
      work={async () => {
        const edit = { occasionId: plan.id, occasionItemId: item.id, notes: notes.text };
        const { status } = await withStoredData(() => updateOccasionRecipeNotes(edit));
        return status === "missing" ? RECIPE_GONE : undefined;
      }}
      onClose={onClose}
    >
      <p>
        These notes stay with {item.recipeTitle || "this recipe"} inside {plan.name} only.
      </p>
      <TextAreaField
        label={`Chef notes for this ${words.kind}`}
        autoFocus
        rows={5}
        placeholder="Timing, guest notes, prep reminders..."
        value={notes.text}
        onChange={notes.change}
      />
      {notes.notice}
    </FormDialog>
  );
}

type MealNameDialogProps = {
  plan: RecipeOccasion;
  layer: Extract<PlanLayer, { kind: "new-meal" | "rename-meal" }>;
  onClose: () => void;
  say: Say;
};

function MealNameDialog({ plan, layer, onClose, say }: MealNameDialogProps) {
  const meal = layer.kind === "rename-meal" ? plan.meals?.find(({ id }) => id === layer.mealId) : undefined;
  const [opened] = useState(layer.kind === "new-meal" ? layer.name : (meal?.name ?? ""));
  const [name, setName] = useState(opened);
  const occasionId = plan.id;
  const isNew = layer.kind === "new-meal";
  return (
    <FormDialog
      title={isNew ? "Add Meal" : "Rename Meal"}
      confirmLabel={isNew ? "Add Meal" : "Save Name"}
      failure="This meal could not be saved. Please try again."
      work={async () => {
        // What nobody has typed stays as it is by now.
        if (!isNew && name === opened) return undefined;
        const { status } = await withStoredData(() =>
          layer.kind === "new-meal"
            ? addMealPlanMeal({ occasionId, date: layer.date, name })
            : updateMealPlanMeal({ occasionId, mealId: layer.mealId, name }),
        );
        if (status !== "added" && status !== "updated") return MEAL_MESSAGES[status];
        say(status === "added" ? "Meal added." : "Meal name saved.");
        return undefined;
      }}
      onClose={onClose}
    >
      <p>{isNew ? `Add a meal to ${formatPlanDateLabel(layer.date)}.` : formatPlanDateLabel(meal?.date)}</p>
      <TextField label="Meal name" autoFocus placeholder="Enter a meal name" value={name} onChange={setName} />
    </FormDialog>
  );
}
