import type { ManagerTask } from "../../kitchenManager";
import type { TickWords } from "./ManagedIngredient";

interface TaskWords {
  readonly label: string;
  readonly about?: string;
  /** A press on an ingredient's name unfolds it; otherwise it ticks. */
  readonly unfolds: boolean;
  readonly tick?: TickWords;
}

/** What can be done with many ingredients, in the order in which it is offered. */
export const MANAGER_TASKS: Readonly<Record<ManagerTask, TaskWords>> = {
  "stock-control": {
    label: "Stock Control",
    about: "Please click/tap on the ingredient name below to adjust Stock Control values.",
    unfolds: true,
    tick: { label: (name) => `${name} selected`, ticked: "Selected", unticked: "Not selected" },
  },
  "cost-pricing": {
    label: "Cost & Pricing",
    about:
      "Please click/tap on the ingredient name below to adjust Cost & Pricing values. Check ingredients only when you want them in a pricing export.",
    unfolds: true,
    tick: {
      label: (name) => `${name} selected for pricing export`,
      ticked: "Selected for pricing export",
      unticked: "Not selected for pricing export",
    },
  },
  "recipe-search": {
    label: "Add New Recipe by Ingredient",
    unfolds: false,
    tick: {
      label: (name) => `${name} selected for recipe search`,
      ticked: "Selected for recipe search",
      unticked: "Not selected for recipe search",
    },
  },
  "create-pantry": {
    label: "Create New Pantry",
    unfolds: false,
    tick: {
      label: (name) => `${name} selected for new pantry`,
      ticked: "Selected for new pantry",
      unticked: "Not selected for new pantry",
    },
  },
};

export const TASK_OPTIONS = Object.keys(MANAGER_TASKS) as ManagerTask[];

const MEMBERSHIP: TickWords = {
  label: (name) => `${name} available in pantry`,
  ticked: "Available in this pantry",
  unticked: "Not in this pantry",
};

export function findTickWords(task: ManagerTask, isMembership: boolean): TickWords | undefined {
  return isMembership ? MEMBERSHIP : MANAGER_TASKS[task].tick;
}
