import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { ConfirmationDialog, type Say, SecondaryButton, useSaving } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { removePantryIngredientsFromProfile } from "../../membership";
import { isMasterPantryProfile } from "../../pantryNames";
import type { PantryLoadOption } from "../../selection";

type SelectionToolsProps = {
  pantry: PantryLoadOption;
  held: ReadonlySet<string>;
  ticked: ReadonlySet<string>;
  /** The ticked ingredients of the pantry that are listed now. */
  deletableIds: readonly string[];
  onTicksChange: (ids: Iterable<string>) => void;
  onBeforeRemoval: () => Promise<void>;
  say: Say;
};

/** What can be done with all ingredients of a pantry, or with the ticked ones, at once. */
export function SelectionTools(props: SelectionToolsProps) {
  const { pantry, held, ticked, deletableIds, onTicksChange, onBeforeRemoval, say } = props;
  const [isAsking, setAsking] = useState(false);
  const [isSaving, save] = useSaving();
  const isMaster = isMasterPantryProfile(pantry);
  const count = deletableIds.length;

  const remove = async () => {
    await onBeforeRemoval();
    const removal = await withStoredData(() => removePantryIngredientsFromProfile(deletableIds, pantry.id));
    if (!removal.ok) throw new Error(removal.error);
    onTicksChange([...ticked].filter((id) => !deletableIds.includes(id)));
    setAsking(false);
    say(
      `${countOf(removal.removedCount, "ingredient")} removed from ${removal.pantryName}. Ingredient records, stock history, and other pantry locations were kept.`,
    );
  };

  return (
    <div className="pv-work-top">
      <div className="pv-cluster">
        <SecondaryButton
          className="pv-compact"
          disabled={held.size === 0}
          onClick={() => onTicksChange(new Set([...ticked, ...held]))}
        >
          Select All in {pantry.name}
        </SecondaryButton>
        <SecondaryButton className="pv-compact" disabled={ticked.size === 0} onClick={() => onTicksChange([])}>
          Clear Selection
        </SecondaryButton>
        <SecondaryButton
          className="pv-compact pv-quiet pv-danger"
          aria-label={`Delete selected ingredients from ${pantry.name}`}
          title={
            isMaster
              ? "All ingredients is a protected view."
              : `Remove the selected ingredients from ${pantry.name} only.`
          }
          disabled={isMaster || count === 0}
          onClick={() => setAsking(true)}
        >
          Delete Selection
        </SecondaryButton>
      </div>
      <p className="pv-body-muted">
        {isMaster
          ? "All ingredients is protected. You can select its ingredients for a new pantry."
          : `Delete Selection removes checked ingredients visible in the current list from ${pantry.name} only. Their ingredient records, stock history, and other pantry locations stay unchanged.`}
      </p>
      <ConfirmationDialog
        open={isAsking}
        title="Remove selected ingredients from pantry?"
        message={`Remove ${countOf(count, "selected ingredient")} from ${pantry.name}? This removes only that pantry membership. Ingredient records, stock history, All ingredients, and all other pantry locations will stay unchanged.`}
        confirmLabel="Remove from pantry"
        confirming={isSaving}
        destructive
        onCancel={() => setAsking(false)}
        onConfirm={() =>
          save(remove, (error) => {
            setAsking(false);
            say(messageOf(error, "The selected ingredients could not be removed safely."), "danger");
          })
        }
      />
    </div>
  );
}
