import { Pencil, Trash2 } from "lucide-react";
import { useRef, useState } from "react";
import { PantryCostingToggle } from "../../prices/screen/PantryCostingToggle";
import {
  ConfirmationDialog,
  FormDialog,
  IconButton,
  SectionCard,
  StatusBadge,
  TextField,
  useClosingOutside,
  useSaving,
} from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import { deleteCustomPantryProfile, renameCustomPantryProfile } from "../pantryEditing";
import { countPantryLoadOptionItems, type PantryLoadOption } from "../selection";
import type { PantryScreenProps } from "./pantryScreenProps";
import type { PantryView } from "./usePantryView";

type LoadPantriesPanelProps = Pick<PantryScreenProps, "costing" | "onCostingPantryChange"> & {
  view: PantryView;
  onView: (id: string) => void;
  onClose: () => void;
};

/** Which pantries are loaded, and what else can be done with a pantry. */
export function LoadPantriesPanel({ view, onView, onClose, costing, onCostingPantryChange }: LoadPantriesPanelProps) {
  const { visiblePantries, viewedId, loadedIds } = view;
  const panel = useRef<HTMLDivElement>(null);
  const [renamed, setRenamed] = useState<PantryLoadOption>();
  const [deleted, setDeleted] = useState<PantryLoadOption>();
  // What lies over the page, such as the Kitchen Manager, isn't beside the panel.
  useClosingOutside(panel, onClose, ".pv-title-return, .pv-viewer-layer, .pv-dialog-overlay");
  return (
    <div ref={panel}>
      <SectionCard className="pv-list-card">
        <button type="button" className="pv-title-return" aria-expanded="true" onClick={onClose}>
          <h2 className="pv-group-title">Load pantries</h2>
        </button>
        <ul className="pv-list">
          {visiblePantries.map((pantry) => {
            const { id, name, canDelete } = pantry;
            const count = countPantryLoadOptionItems(pantry);
            return (
              <li key={id} className="pv-row pv-row-tight">
                <button
                  type="button"
                  className="pv-row-text"
                  aria-current={id === viewedId || undefined}
                  onClick={() => onView(id)}
                >
                  <strong>{name}</strong>
                </button>
                {canDelete && (
                  <span className="pv-icon-group">
                    <IconButton
                      aria-label={`Edit pantry ${name}`}
                      title={`Edit pantry ${name}`}
                      onClick={() => setRenamed(pantry)}
                    >
                      <Pencil />
                    </IconButton>
                    <IconButton
                      aria-label={`Delete pantry ${name}`}
                      title={`Delete pantry ${name}`}
                      onClick={() => setDeleted(pantry)}
                    >
                      <Trash2 />
                    </IconButton>
                  </span>
                )}
                <span role="img" aria-label={`${count} items in ${name}`} title={`${count} items`}>
                  <StatusBadge label={count} />
                </span>
                <input
                  type="checkbox"
                  className="pv-check"
                  aria-label={`Load pantry ${name}`}
                  checked={loadedIds.includes(id)}
                  onChange={(event) => (event.target.checked ? view.load(id) : view.unload(id))}
                />
                <PantryCostingToggle pantry={pantry} costing={costing} onChange={onCostingPantryChange} />
              </li>
            );
          })}
        </ul>
      </SectionCard>
      {renamed && <RenamePantryDialog pantry={renamed} onClose={() => setRenamed(undefined)} />}
      {deleted && <DeletePantryDialog pantry={deleted} onClose={() => setDeleted(undefined)} />}
    </div>
  );
}

type PantryDialogProps = { pantry: PantryLoadOption; onClose: () => void };

function DeletePantryDialog({ pantry: { id, name }, onClose }: PantryDialogProps) {
  const [failed, setFailed] = useState(false);
  const [isSaving, save] = useSaving();
  const remove = async () => {
    const { deleted } = await withStoredData(() => deleteCustomPantryProfile(id));
    if (deleted) onClose();
    else setFailed(true);
  };
  return (
    <ConfirmationDialog
      open
      title={`Delete pantry "${name}"?`}
      message="This removes that custom pantry and its saved custom stock."
      errorMessage={failed && `Pantry "${name}" could not be deleted. Refresh the page and try again.`}
      confirmLabel="Delete Pantry"
      confirming={isSaving}
      destructive
      onCancel={onClose}
      onConfirm={() => save(remove, () => setFailed(true))}
    />
  );
}

const REFUSALS = {
  missing: "That pantry could not be found.",
  protected: "This built-in pantry cannot be renamed.",
  empty: "Type a pantry name first.",
  duplicate: "That pantry name is already in use.",
};

function RenamePantryDialog({ pantry, onClose }: PantryDialogProps) {
  const [name, setName] = useState(pantry.name);
  return (
    <FormDialog
      title="Edit Pantry Name"
      confirmLabel="Save Name"
      failure="The name could not be saved. Try again."
      work={async () => {
        const { status } = await withStoredData(() => renameCustomPantryProfile(pantry.id, name));
        return status === "updated" ? undefined : REFUSALS[status];
      }}
      onClose={onClose}
    >
      <TextField label="Pantry name" data-dialog-initial-focus="" value={name} onChange={setName} />
    </FormDialog>
  );
}
