import { CircleMinus, CirclePlus, Trash2 } from "lucide-react";

/** What the card of a thing offers while things are put into places. */
type OrganizerMode = "choose-destination" | "add" | "already-added" | "remove" | "delete";

type CardShortcutProps = {
  mode: OrganizerMode;
  name: string;
  /** Where things go. */
  destination: string;
  onClick: () => void;
};

const ICONS = { add: CirclePlus, "already-added": CirclePlus, remove: CircleMinus, delete: Trash2 };

/** Puts one thing into the destination, or takes it out. There is none until a destination is chosen. */
export function CardShortcut({ mode, name, destination, onClick }: CardShortcutProps) {
  if (mode === "choose-destination") return null;
  const Icon = ICONS[mode];
  const { label, title } = describe(mode, name, destination);
  return (
    <button
      type="button"
      className="pv-card-shortcut"
      data-mode={mode}
      aria-label={label}
      title={title}
      disabled={mode === "already-added"}
      onClick={onClick}
    >
      <Icon />
    </button>
  );
}

function describe(mode: keyof typeof ICONS, name: string, place: string) {
  switch (mode) {
    case "add":
      return { label: `Add ${name} to ${place}`, title: `Add to ${place}` };
    case "already-added":
      return { label: `${name} is already in ${place}`, title: `Already in ${place}` };
    case "remove":
      return { label: `Remove ${name} from ${place}`, title: `Remove from ${place}` };
    case "delete":
      return { label: `Delete ${name} from Provendi`, title: "Delete from Provendi" };
  }
}
