import { ChevronsDown, ChevronsUp, LayoutGrid, List } from "lucide-react";
import { IconButton } from "./buttons";

export type ListLayout = "cards" | "list";

type ListHeaderActionsProps = {
  /** What the screen lists, as its controls are named: "Pantry", "Recipe". */
  name: string;
  /** Without it there is nothing to choose. */
  layout?: ListLayout | undefined;
  onLayoutChange: (layout: ListLayout) => void;
  controlsShown: boolean;
  onControlsToggle: () => void;
};

const LAYOUTS = [
  { layout: "cards", label: "Card view", Icon: LayoutGrid },
  { layout: "list", label: "List view", Icon: List },
] as const;

/** In the header of a long list: how it is shown, and whether search and filters are. */
export function ListHeaderActions({
  name,
  layout,
  onLayoutChange,
  controlsShown,
  onControlsToggle,
}: ListHeaderActionsProps) {
  const controls = `${controlsShown ? "Hide" : "Show"} ${name} controls`;
  return (
    <>
      {layout && (
        <fieldset className="pv-segmented" aria-label="Choose card or list view">
          {LAYOUTS.map(({ layout: choice, label, Icon }) => (
            <IconButton
              key={choice}
              aria-label={label}
              title={label}
              aria-pressed={layout === choice}
              onClick={() => onLayoutChange(choice)}
            >
              <Icon />
            </IconButton>
          ))}
        </fieldset>
      )}
      <IconButton aria-label={controls} title={controls} aria-expanded={controlsShown} onClick={onControlsToggle}>
        {controlsShown ? <ChevronsUp /> : <ChevronsDown />}
      </IconButton>
    </>
  );
}
