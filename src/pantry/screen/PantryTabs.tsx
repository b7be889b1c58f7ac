import { LoadedTab } from "../../shell/ui";
import { MASTER_PANTRY_ID } from "../../storage/keys";
import { getPantryQuickViewMode, type PantryLoadOption } from "../selection";
import type { PantryView } from "./usePantryView";

type PantryTabsProps = {
  view: PantryView;
  /** Where ingredients go while they are organised. */
  destinationId: string | undefined;
  onView: (id: string) => void;
  onUnload: (pantry: PantryLoadOption) => void;
};

const STATES = { remove: "Viewing and remove mode", view: "Viewing", add: "Add destination", neutral: "Loaded" };

/** The loaded pantries beside the screen's title. */
export function PantryTabs({ view, destinationId, onView, onUnload }: PantryTabsProps) {
  const { pantries, visiblePantries, loadedIds, viewedId } = view;
  const tabs = pantries.filter(
    (pantry) => pantry.id === MASTER_PANTRY_ID || (loadedIds.includes(pantry.id) && visiblePantries.includes(pantry)),
  );
  const names = tabs.map(({ name }) => name).join(", ") || "none";
  const canUnload = loadedIds.length > 1;

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways
    <div className="pv-loaded-tab-track" role="group" aria-label={`Quick View pantries: ${names}`}>
      {tabs.map((pantry) => {
        const { id, name } = pantry;
        return (
          <LoadedTab
            key={id}
            name={name}
            isViewed={id === viewedId}
            state={STATES[getPantryQuickViewMode(id, viewedId, destinationId ?? "")]}
            hint={id === MASTER_PANTRY_ID ? "Click to view all ingredients." : "Click to view this pantry."}
            onView={() => onView(id)}
            unload={
              id !== MASTER_PANTRY_ID && {
                label: `Unload pantry ${name}`,
                title: canUnload ? "Unload only. Ingredients stay saved." : "Keep at least one pantry loaded.",
                disabled: !canUnload,
                onUnload: () => onUnload(pantry),
              }
            }
          />
        );
      })}
    </div>
  );
}
