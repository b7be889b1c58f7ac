import { withStoredData } from "../../../storage/withStoredData";
import { addPantryIngredientToProfile, removePantryIngredientFromProfile } from "../../membership";

/** One change of where an ingredient is kept, as it was asked for. It does that and nothing else, whatever changed meanwhile. */
export interface OrganizerRequest {
  readonly action: keyof typeof ORGANIZER_ACTIONS;
  readonly ingredient: { readonly id: string; readonly name: string };
  readonly destination: { readonly id: string; readonly name: string };
}

/** Answers with the sentence for the user, or throws the one that says why nothing was changed. */
async function add({ ingredient: { id, name }, destination }: OrganizerRequest): Promise<string> {
  const added = await withStoredData(() => addPantryIngredientToProfile(id, destination.id));
  if (!added.ok) throw new Error(added.error);
  if (added.alreadyPresent) return `${name} is already in ${destination.name}.`;
  return `${name} was added to ${destination.name}. Its other pantry locations and stock quantity were kept.`;
}

async function remove({ ingredient: { id, name }, destination }: OrganizerRequest): Promise<string> {
  const removed = await withStoredData(() => removePantryIngredientFromProfile(id, destination.id));
  if (!removed.ok) throw new Error(removed.error);
  if ("alreadyAbsent" in removed && removed.alreadyAbsent) return `${name} is not in ${destination.name}.`;
  return `${name} was removed from ${destination.name}. Its stock and other pantry locations were kept.`;
}

/** What the user is asked first, and how each action is run. */
export const ORGANIZER_ACTIONS = {
  add: {
    run: add,
    title: "Add ingredient to pantry?",
    ask: (name: string, place: string) =>
      `Add ${name} to ${place}? Its other pantry locations and stock quantity will stay unchanged.`,
    confirmLabel: "Add to pantry",
    failure: "The ingredient could not be added to that pantry.",
  },
  remove: {
    run: remove,
    title: "Remove ingredient from pantry?",
    ask: (name: string, place: string) =>
      `Remove ${name} from ${place}? Its stock quantity and other pantry locations will stay unchanged.`,
    confirmLabel: "Remove from pantry",
    failure: "The ingredient could not be removed from that pantry.",
  },
};
