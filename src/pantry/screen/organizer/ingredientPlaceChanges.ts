import type { PlaceChange } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { addPantryIngredientToProfile, removePantryIngredientFromProfile } from "../../membership";

interface Named {
  readonly id: string;
  readonly name: string;
}

export function addToPantry({ id, name }: Named, pantry: Named): PlaceChange {
  return {
    title: "Add ingredient to pantry?",
    question: `Add ${name} to ${pantry.name}? Its other pantry locations and stock quantity will stay unchanged.`,
    confirmLabel: "Add to pantry",
    async run() {
      const added = await withStoredData(() => addPantryIngredientToProfile(id, pantry.id));
      if (!added.ok) throw new Error(added.error);
      if (added.alreadyPresent) return `${name} is already in ${pantry.name}.`;
      return `${name} was added to ${pantry.name}. Its other pantry locations and stock quantity were kept.`;
    },
    failure: "The ingredient could not be added to that pantry.",
  };
}

export function removeFromPantry({ id, name }: Named, pantry: Named): PlaceChange {
  return {
    title: "Remove ingredient from pantry?",
    question: `Remove ${name} from ${pantry.name}? Its stock quantity and other pantry locations will stay unchanged.`,
    confirmLabel: "Remove from pantry",
    isDestructive: true,
    async run() {
      const removed = await withStoredData(() => removePantryIngredientFromProfile(id, pantry.id));
      if (!removed.ok) throw new Error(removed.error);
      if ("alreadyAbsent" in removed && removed.alreadyAbsent) return `${name} is not in ${pantry.name}.`;
      return `${name} was removed from ${pantry.name}. Its stock and other pantry locations were kept.`;
    },
    failure: "The ingredient could not be removed from that pantry.",
  };
}
