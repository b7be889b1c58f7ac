import { changeMembers } from "./membership";
import { isMasterPantryProfile } from "./pantryNames";
import type { PantryState } from "./pantryRecords";
import { withLoadedPantries } from "./stateChanges";
import { resolveDefaultStockPantryId } from "./writeTarget";

/**
 * For every change that stocks an ingredient of which there was none. What no pantry holds yet goes to the one for new
 * stock, or the household would never find it among its own. From then on that pantry is seen before all others.
 */
export function placeNewStock(state: PantryState, ingredientId: string): PantryState {
  const isHeld = state.profiles.some(
    (pantry) => !isMasterPantryProfile(pantry) && pantry.ingredientIds.includes(ingredientId),
  );
  if (isHeld) return state;
  const pantryId = resolveDefaultStockPantryId(state.profiles);
  const placed = changeMembers(state, pantryId, (members) => [...members, ingredientId]);
  return withLoadedPantries(placed, [pantryId, ...state.loadedPantryIds]);
}
